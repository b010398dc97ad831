/*
 * Checks who collects the money when an order is handed over: a register that has its ticket open,
 * or the till itself, which books cash during a poll. Orders arrive by a first poll, checkout
 * turns some into suspended sales, and a hand-over is then noted in the till's kitchen or reported
 * by the platform. Nothing is booked until the next poll, so what happens between the two, such as
 * a ticket being opened or a shift ending, decides the outcome. The later tests follow that cash
 * into a shift, or into none.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { finishInKitchen, openTestDelivery, type TestDelivery } from './test-delivery.ts'

/**
 * Reports which ticket a register has open; null lets go of it. Without a register given, each
 * call acts as a new one, so a test must pass the same id to renew or end a hold.
 */
const hold = ({ request }: TestDelivery, saleId: string | null, register: string = randomUUID()) =>
  request('sales:hold-ticket', { register, saleId })

test('while a register has a ticket open, the hand-over collects no cash, and the cashier may take the card', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const [charged, cleared] = [platform.place(), platform.place()]
  await shop.poll()
  const register = randomUUID()
  const saleId = await shop.checkout(charged)
  await hold(shop, saleId, register)
  await finishInKitchen(shop, charged)
  await shop.poll()
  expect(shop.sold()).toEqual([[charged, 'suspended', 1150]])
  await sell(shop, await shop.cartOf(saleId), { saleId, payments: [{ method: 'card', amount: 11.5 }] })

  // opened by two registers: the last that lets go of it ends the hold
  const other = await shop.checkout(cleared)
  await hold(shop, other, register)
  // A second register, as no id is passed. It doesn't let go, so the hold must outlast the release
  // by the first one.
  await hold(shop, other)
  await finishInKitchen(shop, cleared)
  await hold(shop, null, register)
  await shop.poll()
  expect(shop.sold().at(-1)).toEqual([cleared, 'suspended', 1150])
  // A hold runs out by itself: 80 seconds ahead it still keeps the cash from being booked, 10
  // seconds later it no longer does. A register that falls silent can't block the sale for good.
  using clock = testClock(new Date(Date.now() + 80_000).toISOString())
  await shop.poll()
  expect(shop.sold().at(-1)).toEqual([cleared, 'suspended', 1150])
  await clock.advance(10_000)
  await shop.poll()
  expect(platform.orders.map(({ invoices }) => invoices.map(each => each.paymentMethods))).toEqual([
    [['card']],
    [['cash']],
  ])
})

test('a ticket that is opened while the platform is asked for its order is left to the cashier', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  const saleId = await shop.checkout(id)
  platform.change(id, { status: 'completed' })
  platform.misbehave({ kind: 'slow', ms: 50 }, { on: '/claims' })
  const pass = shop.poll()
  const claims = () => platform.requests.filter(({ call }) => call === `POST /claims/${id}`)
  // The hold has to land after the claim was sent and before its answer is used. That is why the
  // pass isn't awaited yet and the answer is delayed by 50 ms.
  await expect.poll(claims).toHaveLength(2)
  await hold(shop, saleId)
  await pass
  expect(shop.sold()).toEqual([[id, 'suspended', 1150]])
})

test('a ticket that was handed over for cash is no longer sold at the register', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  const saleId = await shop.checkout(id)
  await finishInKitchen(shop, id)
  // No poll has run since the kitchen finished, so the sale is still suspended. The hand-over
  // alone must already close the ticket to registers, or the customer could be charged twice.
  expect((await hold(shop, saleId)).end?.en).toBe('This order is already paid.')
  await expect(sell(shop, await shop.cartOf(saleId), { saleId })).rejects.toThrow('already paid')
  await shop.poll()
  expect(shop.sold()).toEqual([[id, 'completed', 1150]])
})

const PAID = { payment_status: 'paid', payment_method: 'card' }
const OTHER_DEVICE = { processing: { deviceId: 'device-2', owned: false } }

// Each row gives the reason shown, the change to the order, the change to its event, and the
// sale's status afterwards. The same reason can go with different statuses: paid by card completes
// the sale, paid by wallet leaves it suspended.
test.each([
  ['This order is already paid.', PAID, {}, 'completed'],
  ['This order is already paid.', { ...PAID, payment_method: 'wallet' }, {}, 'suspended'],
  ['This order was cancelled.', { status: 'cancelled' }, {}, 'suspended'],
  [
    'This order has been changed',
    { items: [{ product_name: 'Tea', quantity: 1, total_price: 5 }] },
    {},
    'cancelled',
  ],
  ['Another device is handling this order.', {}, OTHER_DEVICE, 'suspended'],
])('a register with the ticket open hears at once: %s', async (reason, news, event, status) => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ orderType: 'dine-in' })
  await shop.poll()
  const saleId = await shop.checkout(id)
  const register = randomUUID()
  expect(await hold(shop, saleId, register)).toEqual({ end: null })
  platform.change(id, news, event)
  await shop.poll()
  expect(shop.db.select().from(sales).get()?.status).toBe(status)
  expect((await hold(shop, saleId, register)).end?.en).toContain(reason)
})

const TEAM = { owner: 'administrator', huda: 'cashier', sami: 'cashier', cook: 'cashier' }

/** Starts a shift for each, and returns their ids. */
async function openShifts(shop: TestDelivery, ...cashiers: string[]): Promise<Record<string, string>> {
  const shifts: Record<string, string> = {}
  for (const name of cashiers) {
    // Signing in comes first, as the shift belongs to whoever is signed in. The last name stays
    // signed in after the loop.
    await shop.signIn(name)
    shifts[name] = await startShift(shop, 100)
  }
  return shifts
}

// The shift of whoever hands over comes first, then the only open one. With two open and neither
// their own, a guess could put 11.50 into the wrong drawer, so the sale gets no shift and is
// marked as cash outside shifts.
test.each([
  ['their own', ['huda', 'sami'], 'sami', 'sami'],
  ['the only one open', ['huda'], 'cook', 'huda'],
  ['none, as nobody can tell', ['huda', 'sami'], 'cook', undefined],
  ['the only one open, when the platform reports it', ['huda'], undefined, 'huda'],
])('cash taken at the hand-over counts in a shift: %s', async (_, open, by, expected) => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform, { staff: TEAM })
  const shifts = await openShifts(shop, ...open)
  const id = platform.place()
  await shop.poll()
  if (by) {
    await shop.signIn(by)
    await finishInKitchen(shop, id)
  } else platform.change(id, { status: 'completed' })
  await shop.poll()
  const sale = shop.db.select().from(sales).get()
  expect(sale).toMatchObject({ status: 'completed', shiftId: expected ? shifts[expected] : null })
  expect(await shop.request('sales:get', sale?.id)).toMatchObject({ isCashOutsideShifts: !expected })
  if (expected) expect(await shop.request('shifts:get', shifts[expected])).toMatchObject({ cashSales: 11.5 })
})

test('cash that a shift hadn’t expected when it ended counts in none', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform, { staff: TEAM })
  const { huda: shiftId = '' } = await openShifts(shop, 'huda')
  const id = platform.place()
  await shop.poll()
  // only the platform knows of the hand-over
  platform.change(id, { status: 'completed' })
  // Without an answer to the claim this pass can't sell, which puts the sale off until the shift
  // has ended.
  platform.misbehave({ kind: 'answer', status: 503, body: {} }, { on: '/claims' })
  await shop.poll()
  // 100 at the start plus 11.50 for the order: the cash is in the drawer, though the shift has no
  // sale for it.
  const ended = await shop.request('shifts:end', { shiftId, actualCash: 111.5 })
  const next = await startShift(shop)
  await shop.poll()
  const [sale] = shop.db.select().from(sales).all()
  expect(sale).toMatchObject({ status: 'completed', shiftId: null })
  expect(await shop.request('sales:get', sale?.id)).toMatchObject({ isCashOutsideShifts: true })
  // The figures of an ended shift stay as they were reported, and the next shift doesn't inherit
  // the cash. Only the audit entry links the sale to the ended shift.
  expect(await shop.request('shifts:get', shiftId)).toEqual(ended)
  expect(await shop.request('shifts:get', next)).toMatchObject({ cashSales: 0, salesCount: 0 })
  const audits = shop.db.select().from(auditLogs).all()
  expect(audits.find(({ action }) => action === 'sale.cash-of-ended-shift')).toMatchObject({
    entityId: sale?.id,
    newValueJson: JSON.stringify({ shiftId }),
  })
})

test('an order that the platform reports as paid in cash counts in the shift that was open then', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const shiftId = await startShift(shop)
  const paid = { payment_status: 'paid', payment_method: 'cash' }
  const [table, car, byCard] = [
    platform.place({ orderType: 'dine-in' }),
    platform.place(paid),
    platform.place(PAID),
  ]
  await shop.poll()
  await finishInKitchen(shop, table)
  platform.change(table, paid)
  await shop.poll()
  const shiftOf = new Map(
    shop.db
      .select()
      .from(sales)
      .all()
      .map(sale => [sale.platformOrderId, sale.shiftId]),
  )
  // Looked up by order, so the sequence of the sales doesn't matter. The null for the card also
  // proves that its sale exists, since a missing one would give undefined.
  expect([table, car, byCard].map(id => shiftOf.get(id))).toEqual([shiftId, shiftId, null])
})

test('cash that was taken before the shift began, and is reported later, counts in none', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const [car, table] = [platform.place(), platform.place({ orderType: 'dine-in' })]
  await shop.poll()
  platform.change(car, { status: 'completed' })
  platform.change(table, { payment_status: 'paid', payment_method: 'cash' })
  await clock.advance(60_000)
  const shiftId = await startShift(shop)
  await shop.poll()
  // Makes sure both orders were sold; otherwise cash sales of 0 would prove nothing.
  expect(shop.sold().map(([id]) => id)).toEqual([table, car])
  expect(await shop.request('shifts:get', shiftId)).toMatchObject({ cashSales: 0 })
})

test('a device that was registered anew still collects what was handed over', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  await clock.advance(1000)
  await finishInKitchen(shop, id)
  await clock.advance(1000)
  // Only the device differs, so initializeScope carries startedAt over. The connection began at
  // second 0, the hand-over came at 1 and the new device at 2: with a fresh start, isBeforeStart
  // would find 1 < 2 and count the hand-over as older than the connection.
  using again = await openTestDelivery(platform, { db: shop.db, device: platform.newDevice() })
  await again.poll()
  expect(again.sold()).toEqual([[id, 'completed', 1150]])
})
