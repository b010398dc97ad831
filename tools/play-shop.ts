import { dirname } from 'node:path'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import {
  BackgroundJobs,
  type Db,
  openReadyDatabase,
  RequestRouter,
  registerHandlers,
  replaceClock,
} from '#main/runtime/index.ts'
import { testClient } from '#main/testing/test-client.ts'
import { OWNER } from './bench/bench-shop.ts'
import type { RequestsOf } from './bench/big-shop/people.ts'
import { root } from './root.ts'

interface PlayedShop {
  readonly file: string
  readonly now: () => number
  readonly ownerName?: string
}

/**
 * Plays a shop's past into a new database file, through the request channels and on a clock of its own. So every row
 * is one that the services write, and what a later service adds to a sale is there as well.
 */
export async function playShop(
  { file, now, ownerName = OWNER.displayName }: PlayedShop,
  play: (requestsOf: RequestsOf, db: Db) => Promise<void>,
): Promise<void> {
  const restoreClock = replaceClock({ now, setTimer: () => () => {} })
  const paths = { userDataPath: dirname(file), projectRoot: root, resourcesPath: root }
  const runtime = openReadyDatabase({ installed: false, databaseFileOverride: file, ...paths })
  const db = runtime.client
  try {
    // no journal on the disk and no waiting for it: a file that breaks off is thrown away
    db.execute('PRAGMA journal_mode = MEMORY; PRAGMA synchronous = OFF; PRAGMA cache_size = -500000')
    const services = createShopServices(db, { jobs: new BackgroundJobs(), getBusinessTrack: () => 'retail' })
    await services.access.bootstrap.createAdministrator({ ...OWNER, displayName: ownerName })
    await play(user => {
      const router = new RequestRouter()
      router.resolveActorsWith(() => user)
      registerHandlers(router, shopHandlers(services))
      // without its key: years of kept answers would fill the file
      return testClient({ request: (channel, payload, push) => router.request(channel, payload, push) })
        .request
    }, db)
    db.execute('PRAGMA journal_mode = WAL')
  } finally {
    runtime.disconnect()
    restoreClock()
  }
}
