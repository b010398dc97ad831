// The long run: KILLS=30 npx vitest run killed-orders --testTimeout=0
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { type Db, findRow, openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import {
  PLATFORM_FAULTS,
  startTestPlatform,
  type TestPlatform,
} from '#main/testing/platform/test-platform.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { kitchenOrderIdOf } from './order/kitchen-order-id.ts'
import { onlineOrderHandOvers } from './tables.ts'

const KILLS = Number(process.env.KILLS ?? 3)
const CHILD = join(import.meta.dirname, 'killed-orders.child.ts')
const CAFE: TestShopOptions = { getBusinessTrack: () => 'cafe', secureStorage: keyring }

/**
 * The empty list itself is the mark: broken orders are told apart by comparing `items` with this
 * very array, so they must be placed with this object and not with a fresh copy.
 */
const MALFORMED = { items: [] }

// Both ways run at the same time, each with a platform, folder and database of its own. A child
// process is killed again and again on one database, then the test opens that database itself and
// checks what came of it.
test.concurrent.for([
  ['delivered', true],
  ['polled', false],
] as const)(
  '%s orders are each cooked once and sold once, whenever the process dies and whatever gets lost',
  async ([, durable], { expect, onTestFinished }) => {
    await using platform = await startTestPlatform({ durable })
    const folder = temporaryFolder()
    const file = join(folder, 'shop.db')
    const shiftId = await prepareCafe(platform, folder, file)
    const random = randomNumbers(KILLS)
    for (let kill = 0; kill < KILLS; kill++) {
      // Thirty orders wait when the child starts, and thirty more come one by one, 50 ms apart.
      // That makes 60 well-formed ones a round, or 180 in the usual three.
      order(platform, random, 30)
      const killed = runAndKill(CHILD, 1500, file)
      // not for as long as it runs: on a busy machine that would be hundreds, which take minutes to settle
      for (let late = 0; late < 30; late++) {
        await setTimeout(50)
        order(platform, random, 1)
      }
      // The next round must not start while this child still has the database open.
      await killed
    }
    // Faults that weren't used up would otherwise hit the final syncs.
    platform.behave()
    const db = openDatabase(file)
    onTestFinished(() => db.close())
    const { unsettled, cooked, good, handedOver, request } = await openAgain(platform, folder, db)
    // Each look at `unsettled` syncs once more, so the polling itself moves the remaining orders
    // along.
    await expect.poll(unsettled).toEqual([])
    // Both sides are sorted lists with one entry an order, so a lost order, a surplus one or a
    // broken one in the kitchen shows up.
    expect(cooked()).toEqual(good.map(kitchenOrderIdOf).sort())
    const { cashSales } = await request('shifts:get', shiftId)
    expect(cashSales).toBe(fromCents(sumOf(handedOver(), ({ amountCents }) => amountCents)))
    // a short run can end before the first hand-over
    if (KILLS >= 30) expect(cashSales > 0).toBe(durable)
  },
)

/** Returns the id of its shift. */
async function prepareCafe(platform: TestPlatform, userDataFolder: string, file: string): Promise<string> {
  const shop = await openTestShop({ ...CAFE, userDataFolder })
  // The key goes into the folder that also holds `file`, since the child takes `dirname(file)` for
  // its user data folder.
  registerDevice(new DeviceKeyFile(getKeyFilePath(userDataFolder), keyring), platform.device)
  const connection = { enabled: true, serverUrl: platform.url, token: platform.posToken }
  await shop.request('online-orders:save-settings', connection)
  const shiftId = await startShift(shop)
  // Background jobs end first, so that they don't write while the database is copied.
  await shop.jobs.stop()
  await shop.db.copyTo(file)
  return shiftId
}

/** Customers order, some pay online or change what they owe, some orders are broken, and the network fails now and then. */
function order(platform: TestPlatform, random: ReturnType<typeof randomNumbers>, count: number): void {
  for (let placed = 0; placed < count; placed++)
    platform.place({ payment_method: 'card', payment_status: pick(random, ['paid', 'unpaid']) })
  if (random(8) === 0) platform.place(MALFORMED)
  // Both are picked from all orders so far, also those of earlier rounds, and may be the same one.
  // There is something to pick, as both calls place at least one order first.
  const [payer, changer] = [pick(random, platform.orders), pick(random, platform.orders)]
  platform.change(String(payer.id), { payment_status: 'paid', payment_method: 'card' })
  if (changer.items !== MALFORMED.items) platform.change(String(changer.id), { total_amount: 5 + random(20) })
  if (random(3) === 0) platform.misbehave(pick(random, PLATFORM_FAULTS), { times: 1 + random(2) })
}

/**
 * Call it only after the last order was placed: `good` is fixed at this moment, while the
 * functions read the database anew each time.
 */
async function openAgain(platform: TestPlatform, userDataFolder: string, db: Db) {
  const shop = await openTestShop({ ...CAFE, userDataFolder, db })
  const good = platform.orders.filter(({ items }) => items !== MALFORMED.items).map(({ id }) => String(id))
  const handedOver = () => db.select().from(onlineOrderHandOvers).all()
  return {
    good,
    handedOver,
    request: shop.request,
    cooked: () =>
      db
        .select()
        .from(restaurantOrders)
        .all()
        .map(({ id }) => id)
        .sort(),
    /** Orders whose sales and reported invoices aren't one each if they are paid or were taken in cash, and none otherwise. */
    async unsettled(): Promise<string[]> {
      await shop.request('online-orders:sync-now')
      const sold = Map.groupBy(db.select().from(sales).all(), sale => sale.platformOrderId)
      return good.filter(id => {
        const { payment_status: payment, invoices } = platform.order(id)
        // Cash at the hand-over counts only with durable delivery. There, an unpaid order that is
        // `completed` must have one sale and one invoice, and one still `preparing` none. When
        // polled, an unpaid order is due no sale in either state.
        const isTaken =
          platform.durable && findRow(db, restaurantOrders, kitchenOrderIdOf(id))?.status === 'completed'
        const due = payment === 'paid' || isTaken ? 1 : 0
        return (sold.get(id)?.length ?? 0) !== due || (platform.durable && invoices.length !== due)
      })
    },
  }
}
