import { dirname } from 'node:path'
import type { AuthenticatedUser } from '#contract/access.ts'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import {
  BackgroundJobs,
  type Db,
  openReadyDatabase,
  RequestRouter,
  refreshStatistics,
  registerHandlers,
  replaceClock,
} from '#main/runtime/index.ts'
import { randomNumbers } from '#main/testing/random-numbers.ts'
import { testClient } from '#main/testing/test-client.ts'
import { root } from '../../root.ts'
import { OWNER } from '../bench-shop.ts'
import { addCustomers, employStaff, type Request } from './people.ts'
import { stockShelves } from './shelves.ts'
import { tradeOneDay } from './trading-day.ts'

export interface ShopSize {
  readonly products: number
  readonly customers: number
  readonly days: number
  readonly sales: number
}

/**
 * Plays a shop's past, up to yesterday, through the request channels on a clock of its own. So every row is one
 * that the services write, and what a later service adds to a sale is there as well.
 */
export async function buildShop(file: string, size: ShopSize): Promise<void> {
  const clock = { time: startOfDay(-size.days - 1) }
  const restoreClock = replaceClock({ now: () => clock.time, setTimer: () => () => {} })
  const paths = { userDataPath: dirname(file), projectRoot: root, resourcesPath: root }
  const runtime = openReadyDatabase({ installed: false, databaseFileOverride: file, ...paths })
  try {
    // no journal on the disk and no waiting for it: a build that breaks off is thrown away
    runtime.client.execute(`PRAGMA journal_mode = MEMORY; PRAGMA synchronous = OFF;
      PRAGMA locking_mode = EXCLUSIVE; PRAGMA cache_size = -500000`)
    await playPast(runtime.client, size, clock)
    runtime.client.execute('PRAGMA locking_mode = NORMAL; PRAGMA journal_mode = WAL')
  } finally {
    runtime.disconnect()
    restoreClock()
  }
}

async function playPast(db: Db, size: ShopSize, clock: { time: number }): Promise<void> {
  const services = createShopServices(db, { jobs: new BackgroundJobs(), getBusinessTrack: () => 'retail' })
  await services.access.bootstrap.createAdministrator(OWNER)
  const requestsOf = (user: AuthenticatedUser | null): Request => {
    const router = new RequestRouter()
    router.resolveActorsWith(() => user)
    registerHandlers(router, shopHandlers(services))
    return testClient(router).request
  }
  const random = randomNumbers(2026)
  const staff = await employStaff(requestsOf)
  const shelves = await stockShelves(staff.owner, size.products, random)
  const customers = await addCustomers(staff.owner, size.customers)
  const salesBefore = (day: number) => Math.round((size.sales * day) / size.days)
  for (let day = 0; day < size.days; day++) {
    refreshStatistics(db) // as the start of the application does each morning
    clock.time = startOfDay(day - size.days)
    await tradeOneDay({ staff, shelves, customers, random, clock }, salesBefore(day + 1) - salesBefore(day))
  }
}

/** Local midnight, so many days from today. */
function startOfDay(days: number): number {
  const today = new Date()
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() + days).getTime()
}
