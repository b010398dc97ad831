/*
 * Customers and staff act at random through eight outages, while the test keeps a model of what
 * each till should believe and what its drawer really holds. customersOf changes orders on the
 * platform, openTill acts for the staff of one till, and play alternates outages with syncing and
 * settling. The model is checked along the way, at each count and each settlement, and the tests
 * compare the sales at the end. All choices come from one seeded source, so adding or moving a
 * random draw changes every walk after it.
 */
import { eq } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { isoNow } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import {
  PLATFORM_FAULTS,
  startTestPlatform,
  type TestPlatform,
} from '#main/testing/platform/test-platform.ts'
import { pick, type Random, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from '../test-cafe.ts'

// a walk that fails shows its seed: SEED=7 npx vitest run random-outages repeats it
const seed = Number(process.env.SEED ?? 1 + Math.trunc(Math.random() * 2 ** 30))

const SERVED = ['preparing', 'ready', 'completed'] as const
/**
 * Card is in the list twice to be drawn twice as often as each other method.
 */
const METHODS = ['card', 'card', 'apple_pay', 'wallet', 'voucher']
const AT_TABLE = { orderType: 'dine-in', table_name: 'T1' }
const dish = (price: number) => ({ product_name: `Dish ${price}`, quantity: 1, total_price: price })

/** What customers do, by the numbers of their orders. */
function customersOf(platform: TestPlatform, random: Random) {
  /** What was paid online, as the tills hear of it after the outage. */
  const paid = new Map<number, number>()
  const byNumber = (number: number) => {
    const order = platform.orders[number - 1]
    return {
      id: String(order?.id),
      total: Number(order?.total_amount),
      isCancelled: order?.status === 'cancelled',
    }
  }
  // A dish costs at least 9, so even with 8 taken off the total stays above zero. That matters, as
  // zero marks an amount that isn't known yet.
  function ordered() {
    const items = Array.from({ length: 1 + random(3) }, () => dish(9 + random(40)))
    const dishes = items.reduce((sum, item) => sum + item.total_price, 0)
    // with a delivery, or a promo code
    return { items, total_amount: dishes + pick(random, [0, 0, 15, -8]) }
  }
  return {
    paid,
    byNumber,
    order: () => platform.place({ ...ordered(), ...(random(5) === 0 && AT_TABLE) }),
    // Half of the draws replace the dishes, a quarter cancel and a quarter pay online. A cancelled
    // order is left alone, and one that is paid isn't paid again, though its dishes can still
    // change.
    change(): void {
      const number = 1 + random(platform.orders.length)
      const { id, isCancelled } = byNumber(number)
      if (isCancelled) return
      const act = random(4)
      if (act > 1) platform.change(id, ordered())
      else if (act === 1) platform.change(id, { status: 'cancelled' })
      else if (!paid.has(number)) {
        platform.change(id, { payment_status: 'paid', payment_method: pick(random, METHODS) })
        // Zero stands for "paid, amount still open": the order can change again before the outage
        // ends, and endOutage then fills in the total.
        paid.set(number, 0)
      }
    },
    endOutage(): void {
      for (const [number, amount] of paid) if (amount === 0) paid.set(number, byNumber(number).total)
    },
  }
}
type Customers = ReturnType<typeof customersOf>

interface Walk {
  readonly random: Random
  readonly customers: Customers
  /** The platform loses durable delivery now and then. */
  readonly changesMode?: boolean
}

/**
 * The test's own record of one hand-over, which keeps what the till asked for apart from what the
 * customer really did.
 */
interface HandOver {
  /** What the card asked for. */
  readonly asked: number
  /** Otherwise the customer had paid online already. */
  readonly isPaid: boolean
  /** Until its drawer is counted. */
  isInDrawer: boolean
  /** Staff have said so. */
  isWithoutCash: boolean
  /** What was to be settled, and is. */
  settled: { total: number; isCancelled: boolean; paidAgain: number }
}

/** A till with its staff, and what is really in its drawer. */
async function openTill(
  platform: TestPlatform,
  { random, customers, changesMode = false }: Walk,
  device = platform.device,
) {
  let cafe = await openTestCafe(platform, { device })
  // A restart replaces the till, and the closure reads the variable when the test ends, so the
  // latest one is stopped.
  onTestFinished(() => cafe.jobs.stop())
  let shiftId = await startShift(cafe)
  let drawer = 0
  /** As far as the till knows. */
  let isDurable = platform.durable
  const taken = new Map<number, HandOver>()
  /** What staff have sold by hand. */
  const elsewhere = new Set<number>()
  /** Paid online, but staff have said that it was cash. */
  const saidCash = new Set<number>()
  const served = new Set<number>()

  type Order = Awaited<ReturnType<typeof cafe.open>>[number]
  const numberOf = ({ destination }: Order) => Number(destination?.orderNumber)

  async function handOver(): Promise<void> {
    // what another till's register has opened is paid there
    const orders = (await cafe.open()).filter(
      order => order.status === 'pending' && isOurs(numberOf(order)) !== false,
    )
    if (orders.length === 0) return
    const order = pick(random, orders)
    const number = numberOf(order)
    await cafe.move(order.id, ...SERVED)
    served.add(number)
    // Only an order that was due before the move, isn't eaten at a table and was served under
    // durable delivery counts as taken in cash. The others are just noted as served.
    if (order.payment !== 'due' || !isDurable || order.destination?.kind === 'dine-in') return
    // A customer who hasn't paid online pays in cash. One who has pays a second time in half of
    // the cases, and otherwise the till believes in cash that never came.
    const isPaid = !customers.paid.has(number) || random(2) === 0
    const settled = { total: order.total, isCancelled: false, paidAgain: 0 }
    taken.set(number, { asked: order.total, isPaid, isInDrawer: true, isWithoutCash: false, settled })
    if (isPaid) drawer += order.total
  }
  // An order that was taken in cash can be sold by hand only until its drawer is counted. Its cash
  // then leaves this drawer, and the record goes, so that no sale is expected from the hand-over.
  async function sellByHand(): Promise<void> {
    const isOpen = (order: Order) =>
      order.payment === 'taken in cash' ? taken.get(numberOf(order))?.isInDrawer : order.payment === 'due'
    const orders = (await cafe.open()).filter(order => isOpen(order) && !order.isCancelledByCustomer)
    if (orders.length === 0) return
    const order = pick(random, orders)
    const handedOver = taken.get(numberOf(order))
    await cafe.request('online-orders:paid-elsewhere', order.id)
    elsewhere.add(numberOf(order))
    if (handedOver?.isPaid) drawer -= handedOver.asked
    taken.delete(numberOf(order))
  }
  async function count(): Promise<void> {
    const { difference } = await cafe.request('shifts:end', { shiftId, actualCash: drawer })
    const inDrawer = [...taken.values()].filter(({ isInDrawer }) => isInDrawer)
    const missing = inDrawer.filter(({ isPaid, isWithoutCash }) => !isPaid && !isWithoutCash)
    const wrongCash = completed().filter(sale => sale.shiftId === shiftId && saidCash.has(sale.number))
    // The drawer lacks what was never paid in cash without staff saying so, and the sales that
    // staff wrongly called cash. With one such order of 38, the difference has to be -38.
    const lacking =
      sumOf(missing, ({ asked }) => asked) + fromCents(sumOf(wrongCash, ({ totalCents }) => totalCents))
    expect(difference).toBeCloseTo(-lacking)
    // Once counted, these orders no longer bear on the next drawer.
    for (const handedOver of inDrawer) handedOver.isInDrawer = false
    shiftId = await startShift(cafe, drawer)
  }
  /** A cashier opens an order and leaves it. */
  async function leaveTicket(): Promise<void> {
    const due = (await cafe.open()).filter(
      order => order.payment === 'due' && isOurs(numberOf(order)) !== false,
    )
    if (due.length > 0) await cafe.request('online-orders:checkout', pick(random, due).id)
  }
  async function restart(): Promise<void> {
    await cafe.jobs.stop()
    const { db, userDataFolder } = cafe
    cafe = await openTestCafe(platform, { device, db, userDataFolder })
  }
  /** Undefined until a till has claimed it. */
  function isOurs(number: number): boolean | undefined {
    // There are three answers, so callers compare with false: an order that no till has claimed
    // can still become this one's.
    const { claim } = platform.order(customers.byNumber(number).id)
    return claim && claim.deviceId === device.deviceId
  }

  const completed = () =>
    cafe.db
      .select()
      .from(sales)
      .where(eq(sales.status, 'completed'))
      .all()
      .map(sale => ({ ...sale, number: Number(platform.order(sale.platformOrderId ?? '').number) }))

  /** Staff go through the list after an outage. */
  async function settle(): Promise<void> {
    const listed = new Map((await cafe.open()).map(order => [numberOf(order), order]))
    for (const [number, handedOver] of taken) {
      const { asked, isPaid, isInDrawer, settled } = handedOver
      const { id, unsettled } = listed.get(number) ?? {}
      // Another till got the order, so the whole amount asked is to be settled. The cash leaves
      // the drawer only if it was really paid and hasn't been counted yet, and the record is
      // dropped because no sale follows here.
      if (isOurs(number) === false) {
        expect([number, unsettled?.cashOfOtherDeviceCents]).toEqual([number, asked * 100])
        await cafe.request('online-orders:settle', unsettled?.id)
        if (isInDrawer && isPaid) drawer -= asked
        taken.delete(number)
        continue
      }
      const { total, isCancelled } = customers.byNumber(number)
      const paidAgain = customers.paid.get(number) ?? 0
      // Only what changed since the last settlement counts. If 38 was asked and the order is now
      // 48 and paid online, that is 10 - 48 = -38. Once this is settled, the same state gives 0.
      const changed = isCancelled ? (settled.isCancelled ? 0 : -asked) : total - settled.total
      const amountCents = 100 * (changed - paidAgain + settled.paidAgain)
      // The number is on both sides so that a failure shows which order it was.
      expect([number, unsettled?.amountCents ?? 0]).toEqual([number, amountCents])
      // A third of the open cases wait for a later outage, so that further changes pile up on
      // them.
      if (!unsettled || random(3) === 0) continue
      // Staff say that there was no cash only if that is true. A customer who really paid twice
      // just has the case settled.
      if (unsettled.paidAgainCents && !isPaid) {
        expect([id, unsettled.mayLackCash]).toEqual([id, true])
        await cafe.request('online-orders:no-cash-taken', unsettled.id)
        handedOver.isWithoutCash = true
      }
      await cafe.request('online-orders:settle', unsettled.id)
      handedOver.settled = { total, isCancelled, paidAgain }
    }
    // The list is read again after the answers above. Orders with paidBy need staff to say how the
    // online payment counts, and the choice is noted because it decides which sale and which
    // drawer to expect.
    for (const { id, paidBy, ...order } of await cafe.open())
      if (paidBy !== undefined) {
        const countsAs = pick(random, ['card', 'cash', 'by hand'] as const)
        await cafe.request('online-orders:count-payment', { orderId: id, paidBy, countsAs })
        const number = Number(order.destination?.orderNumber)
        if (countsAs === 'by hand') elsewhere.add(number)
        if (countsAs === 'cash') saidCash.add(number)
      }
  }
  // Handing over is listed four times among seven acts, so that most walks have plenty of cash to
  // settle.
  const acts = [handOver, handOver, handOver, handOver, sellByHand, count, restart]
  return {
    taken,
    elsewhere,
    saidCash,
    served,
    isOurs,
    count,
    settle,
    leaveTicket,
    async sync(): Promise<void> {
      const { ok } = await cafe.sync()
      // The till learns of a change of mode only from a pass that succeeds, and until then it acts
      // on the old one.
      if (ok) isDurable = platform.durable
    },
    open: () => cafe.open(),
    act: () => pick(random, [...acts, ...(changesMode ? [cafe.changeMode] : [])])(),
    /** By the order's number, how it was paid and what it came to. */
    sold: () =>
      Promise.all(
        completed().map(async ({ id, number, totalCents }) => {
          // Joining the methods makes a sale with two payments read like "cash,card", which
          // matches no expected entry.
          const { payments } = await cafe.request('sales:get', id)
          return [number, payments.map(({ method }) => method).join(), fromCents(totalCents)] as const
        }),
      ),
  }
}
type Till = Awaited<ReturnType<typeof openTill>>

/** Outages in which customers and staff go on, and the moments after them. */
async function play(
  platform: TestPlatform,
  { random, customers }: Walk,
  tills: readonly Till[],
  noteEnd: () => void,
): Promise<void> {
  using clock = testClock(isoNow())
  const syncAll = async () => {
    await clock.advance(2000) // the platform's times are whole seconds
    // Eight passes for each till leave room for the faults that can follow an outage, of which
    // there are at most eight.
    for (let i = 0; i < 8; i++) for (const till of tills) await till.sync()
  }
  for (let outage = 0; outage < 8; outage++) {
    for (let i = 0; i < 6; i++) customers.order()
    await syncAll()
    if (random(2) === 0) await pick(random, tills).leaveTicket()
    platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
    for (let step = 0; step < 15; step++)
      if (random(2) === 0) customers.change()
      else await pick(random, tills).act()
    platform.behave()
    // The amounts paid online are fixed before the tills sync, because that is the state they are
    // about to hear of.
    customers.endOutage()
    // Half of the time the recovery itself meets a fault, which wears off after a few calls.
    if (random(2) === 0) platform.misbehave(pick(random, PLATFORM_FAULTS), { times: 1 + random(8) })
    await syncAll()
    // The snapshot is taken after the sync and before staff settle, as their answers change the
    // records it reads.
    noteEnd()
    for (const till of tills) await till.settle()
    await syncAll()
  }
  // The last count checks each drawer once more, including cases that were left unsettled.
  for (const till of tills) await till.count()
}

const inOrder = <Sale extends readonly [number, ...unknown[]]>(sold: readonly Sale[]) =>
  sold.toSorted(([a], [b]) => a - b)

test.each([{ tills: 2 }, { tills: 1, changesMode: true }])(
  `each hand-over is sold once for what its card asked, whatever customers do in an outage, and the drawers agree: %o (seed ${seed})`,
  async ({ tills: count, ...mode }) => {
    await using platform = await startTestPlatform({ durable: true })
    const random = randomNumbers(seed)
    const customers = customersOf(platform, random)
    const walk = { random, customers, ...mode }
    const tills = [await openTill(platform, walk)]
    if (count > 1) tills.push(await openTill(platform, walk, platform.newDevice()))
    /** By the order's number, what was paid online for those that nobody had taken cash for. */
    const online = new Map<number, number>()
    await play(platform, walk, tills, () => {
      for (const [number, amount] of customers.paid) {
        // Cash that a till took goes before the online payment, unless the order turned out to be
        // another till's.
        const isTaken = tills.some(({ taken, isOurs }) => taken.has(number) && isOurs(number) !== false)
        const isLeft =
          customers.byNumber(number).isCancelled && !tills.some(({ served }) => served.has(number))
        // The amount is kept from the first outage after which the order counts as paid online, so
        // later changes don't alter the expected sale. An order that was cancelled and never
        // served brings no sale.
        if (!isTaken && !online.has(number) && !isLeft) online.set(number, amount)
      }
    })
    const inCash = tills.flatMap(({ taken }) =>
      [...taken].map(
        ([number, { asked, isWithoutCash }]) => [number, isWithoutCash ? 'card' : 'cash', asked] as const,
      ),
    )
    const isCash = (number: number) => tills.some(({ saidCash }) => saidCash.has(number))
    const byHand = new Set(tills.flatMap(({ elsewhere }) => [...elsewhere]))
    const sold = (await Promise.all(tills.map(till => till.sold()))).flat()
    // A walk without any hand-over in cash would prove nothing.
    expect(inCash.length).toBeGreaterThan(0)
    // The sales of all tills are put together, so an order that two tills sold would show up here.
    expect(new Set(sold.map(([number]) => number)).size).toBe(sold.length)
    // Orders that staff rang up themselves are left out on both sides, as their sales don't follow
    // from the hand-over.
    expect(inOrder(sold.filter(([number]) => !byHand.has(number)))).toEqual(
      inOrder([
        ...inCash,
        ...[...online].map(([number, amount]) => [number, isCash(number) ? 'cash' : 'card', amount] as const),
      ]).filter(([number]) => !byHand.has(number)),
    )
  },
)

// Without durable delivery no cash is assumed at the hand-over, so the model has nothing as taken.
// What was paid online is sold by card, and the rest stays due at its latest total instead of the
// one at the time it was served.
test(`polled, what is handed over in an outage stays due until it is paid (seed ${seed})`, async () => {
  await using platform = await startTestPlatform()
  const random = randomNumbers(seed)
  const customers = customersOf(platform, random)
  const till = await openTill(platform, { random, customers })
  const { served, elsewhere } = till
  const isLeft = (number: number) => customers.byNumber(number).isCancelled && !served.has(number)
  const online = new Map<number, number>()
  await play(platform, { random, customers }, [till], () => {
    for (const [number, amount] of customers.paid)
      if (!online.has(number) && !elsewhere.has(number) && !isLeft(number)) online.set(number, amount)
  })
  expect(inOrder(await till.sold())).toEqual(
    inOrder([...online].map(([number, amount]) => [number, 'card', amount] as const)),
  )
  const due = (await till.open()).filter(({ payment }) => payment === 'due')
  expect(
    inOrder(due.map(({ destination, total }) => [Number(destination?.orderNumber), total] as const)),
  ).toEqual(
    platform.orders
      .map(({ number }) => Number(number))
      .filter(number => !customers.paid.has(number) && !elsewhere.has(number) && !isLeft(number))
      .map(number => [number, customers.byNumber(number).total]),
  )
  expect(served.size).toBeGreaterThan(5)
})
