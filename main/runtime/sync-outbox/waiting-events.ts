import { setImmediate } from 'node:timers/promises'
import { inArray, sql } from 'drizzle-orm'
import { type Db, updateRow } from '../database/index.ts'
import { isoNow } from '../time/clock.ts'
import { SYNC_MAX_BACKOFF_MS, SYNC_PUSH_BATCH_LIMIT } from './push-limits.ts'
import { retryDelay } from './retry-delay.ts'
import { syncEvents } from './tables.ts'

// Nearly all events of an old shop are settled, or all of them wait: INDEXED BY pins the plans to what is asked for.

/** By then the server has done with a push that was cut off. */
const INTERRUPTED_AFTER_MS = 120_000
/** To change an event writes all of it anew, and a slow line needs seconds for this much. */
const BATCH_BYTES = 1_000_000
/** A few milliseconds of writing. */
const SLICE = 100

export const SYNC_EVENTS_BY_STATUS = sql`"SyncEvent" INDEXED BY "SyncEvent_status_nextRetryAt_idx"`

export type WaitingSyncEvent = Pick<typeof syncEvents.$inferSelect, 'seq' | 'id' | 'eventId' | 'attemptCount'>

/** What became of an event in a push. */
export type SyncOutcome =
  | { readonly kind: 'applied' | 'duplicate' }
  /** The server refused this one, or the push as a whole got no proper answer. */
  | { readonly kind: 'rejected' | 'unanswered'; readonly error: string }

const textOf = (time: number): string => new Date(time).toISOString()

/** A shutdown or a crash leaves the events of its push behind. */
export const recoverInterruptedEvents = (db: Db, now: number): void =>
  db.transaction(tx => {
    tx.run(sql`
      UPDATE ${SYNC_EVENTS_BY_STATUS}
      SET "status" = 'PENDING', "nextRetryAt" = ${textOf(now)}, "updatedAt" = ${textOf(now)},
        "error" = 'SYNC_RECOVERED_AFTER_INTERRUPTION'
      WHERE "status" = 'SYNCING'
        AND ifnull("lastAttemptAt", '') NOT BETWEEN ${textOf(now - INTERRUPTED_AFTER_MS + 1)} AND ${textOf(now)}`)
  })

/** The next batch, in the order the events were written. Those that aren't due may be many: the till doesn't wait. */
export async function dueSyncEvents(db: Db, now: number): Promise<WaitingSyncEvent[]> {
  // no event waits longer than the longest delay, unless the clock was set back
  const [events] = await db.readApart(sql<WaitingSyncEvent & { bytes: number }>`
    SELECT "seq", "id", "eventId", "attemptCount", octet_length("payloadJson") AS "bytes"
    FROM "SyncEvent" INDEXED BY "SyncEvent_waiting_idx"
    WHERE "status" IN ('PENDING', 'FAILED')
      AND "nextRetryAt" NOT BETWEEN ${textOf(now + 1)} AND ${textOf(now + SYNC_MAX_BACKOFF_MS)}
    ORDER BY "seq" LIMIT ${SYNC_PUSH_BATCH_LIMIT}`)
  let room = BATCH_BYTES
  return events.filter(({ bytes }, index) => {
    room -= bytes
    return index === 0 || room >= 0
  })
}

export const beginSyncAttempt = (db: Db, events: readonly WaitingSyncEvent[], now: number): void =>
  db.transaction(tx => {
    const inBatch = inArray(
      syncEvents.seq,
      events.map(({ seq }) => seq),
    )
    tx.update(syncEvents)
      .set({ status: 'SYNCING', lastAttemptAt: textOf(now) })
      .where(inBatch)
      .run()
  })

export const endSyncAttempt = (
  db: Db,
  events: readonly WaitingSyncEvent[],
  outcomes: readonly SyncOutcome[],
  now: number,
): void =>
  db.transaction(tx => {
    for (const [index, { id, attemptCount }] of events.entries()) {
      const outcome = outcomes[index]
      if (outcome) updateRow(tx, syncEvents, id, settled(outcome, attemptCount + 1, now))
    }
  })

function settled(outcome: SyncOutcome, attemptCount: number, now: number) {
  switch (outcome.kind) {
    case 'applied':
    case 'duplicate':
      return { status: 'SYNCED', attemptCount, syncedAt: textOf(now), error: null } as const
    case 'rejected':
    case 'unanswered': {
      const isTransient = outcome.kind === 'unanswered'
      return {
        status: isTransient ? 'PENDING' : 'FAILED',
        attemptCount,
        nextRetryAt: textOf(now + retryDelay(attemptCount, isTransient)),
        error: outcome.error,
      } as const
    }
  }
}

/** Ends every wait for a retry. An event that is due already isn't touched: there may be a million. */
export async function makeAllSyncEventsDue(db: Db, signal: AbortSignal): Promise<void> {
  const now = isoNow()
  for (const isWaiting of [sql`"status" = 'FAILED'`, sql`"status" = 'PENDING' AND "nextRetryAt" > ${now}`]) {
    const makeSliceDue = sql`
      UPDATE "SyncEvent" SET "status" = 'PENDING', "nextRetryAt" = ${now}, "updatedAt" = ${now}
      WHERE "seq" IN (SELECT "seq" FROM ${SYNC_EVENTS_BY_STATUS} WHERE ${isWaiting} LIMIT ${SLICE})`
    do {
      await setImmediate()
      signal.throwIfAborted()
    } while (db.transaction(tx => tx.run(makeSliceDue)).changes > 0)
  }
}
