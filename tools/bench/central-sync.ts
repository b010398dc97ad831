/*
 * Checks that a long history of sent events does not slow down the next push. Two shops, the big
 * one and an empty one, queue and push equal batches to the same test server, and the new shop's
 * time is the baseline. Queuing is part of the timed work on both sides.
 */
import { type CentralSyncOptions, SyncWorker } from '#main/remote/index.ts'
import { BackgroundJobs, enqueueSyncEvent, SYNC_PUSH_BATCH_LIMIT } from '#main/runtime/index.ts'
import { startTestCentral } from '#main/testing/central/test-central.ts'
import { type BenchShop, openBenchShop } from './bench-shop.ts'
import { compare } from './compare.ts'
import type { Figure } from './figure.ts'

const ROUNDS = 100

/** A push of 50 events beside the million that the big shop has sent, against the same in a new shop. */
export async function measureCentralSync(bigShopFile: string): Promise<Figure> {
  await using central = await startTestCentral()
  const server = { backend: central.backend, deviceKey: () => central.device }
  const [old, fresh] = [await openBenchShop(bigShopFile), await openBenchShop()]
  // Everything old counts as sent, or the first pushes would carry the backlog instead of the new
  // events. The number of rows changed goes into the figure's name.
  const settled = old.bare
    .prepare(`UPDATE "SyncEvent" SET "status" = 'SYNCED', "syncedAt" = "createdAt"`)
    .run()
  const figure = await compare(`a push of 50 events, with ${settled.changes} sent before`, {
    aim: 1.5,
    request: pushingFrom(old, server),
    bare: pushingFrom(fresh, server),
    reference: 'one in a new shop',
    rounds: ROUNDS,
  })
  await Promise.all([old.close(), fresh.close()])
  return figure
}

function pushingFrom({ db }: BenchShop, server: Omit<CentralSyncOptions, 'db' | 'jobs'>) {
  // One worker per shop, kept for all 200 rounds, warm-up included.
  const sync = new SyncWorker({ ...server, db, jobs: new BackgroundJobs() })
  return async (): Promise<void> => {
    db.transaction(tx => {
      for (let count = 0; count < SYNC_PUSH_BATCH_LIMIT; count++)
        enqueueSyncEvent(tx, {
          entityType: 'customer',
          entityId: 'c',
          operation: 'updated',
          payload: { count },
        })
    })
    const { applied } = await sync.syncNow()
    // Each push must clear exactly what its round queued; a remainder would add to the next
    // round's work.
    if (applied !== SYNC_PUSH_BATCH_LIMIT) throw new Error(`The server applied ${applied} events`)
  }
}
