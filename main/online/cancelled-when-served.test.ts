/*
 * Checks what becomes of unpaid orders that are cancelled after the kitchen has handed them over,
 * with durable delivery and with polling. openServed places a soup order and moves its kitchen
 * order on to completed, and the helpers it returns work on that one order and its database. A
 * test tells news through hear, reads the open orders, then either collects at checkout or lets
 * the order go with accept-cancellation. The sales and the sync's failures show at the end whether
 * money was booked, dropped or counted twice.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { countRows } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { cartOf, sell, startShift } from '#main/testing/test-sale.ts'
import { kitchenOrderIdOf } from './order/kitchen-order-id.ts'
import { openTestCafe } from './test-cafe.ts'

const SOUP = { product_name: 'Soup', quantity: 1, total_price: 20 }
const CAKE = { product_name: 'Cake', quantity: 1, total_price: 12 }
const TABLE = { orderType: 'dine-in', table_name: 'T1' }
const CANCELLED = { status: 'cancelled' }
const PAID = { payment_status: 'paid', payment_method: 'card' }
const SERVED = ['preparing', 'ready', 'completed'] as const
/**
 * Durable delivery and polling reach the same rules by different ways, so tests that hold for both
 * run once with each.
 */
const MODES = [{ durable: true }, { durable: false }]
/**
 * 20 is the price of the one soup. toMatchObject compares just these fields, but a list of them
 * must have exactly as many orders.
 */
const DUE = { payment: 'due', total: 20, isCancelledByCustomer: true }

/** The guests have their soup, and nobody has paid. */
async function openServed(platform: TestPlatform, fields: object = TABLE) {
  const cafe = await openTestCafe(platform)
  const { request, sync, open, move, db } = cafe
  await startShift(cafe)
  // The fields come last, so they can add to or replace the soup and its total.
  const id = platform.place({ items: [SOUP], total_amount: 20, ...fields })
  await sync()
  const kitchenOrderId = (await open())[0]?.id ?? ''
  await move(kitchenOrderId, ...SERVED)
  return {
    ...cafe,
    id,
    kitchenOrderId,
    async hear(news: Readonly<Record<string, unknown>>) {
      platform.change(id, news)
      // The second round meets what the first one left behind, so a result that lasts for one
      // round doesn't pass.
      for (const _ of [1, 2]) await sync()
      return open()
    },
    checkout: async () => (await request('online-orders:checkout', kitchenOrderId)).saleId,
    collect: async (saleId: string) =>
      sell(cafe, await cartOf(cafe, saleId), { saleId, payments: [{ method: 'card', amount: 20 }] }),
    status: () => request('online-orders:status'),
    // Counts rows whatever their status, so a suspended or cancelled ticket counts as well as a
    // completed sale.
    sold: () => countRows(db, sales),
  }
}

// The third case replaces the table by a vehicle number, so being due doesn't hang on dine-in
// fields.
test.each([
  { durable: true, fields: TABLE },
  { durable: false, fields: TABLE },
  { durable: false, fields: { vehicle_number: 4 } },
])('what was served is collected although the customer has cancelled it: %o', async ({ durable, fields }) => {
  await using platform = await startTestPlatform({ durable })
  const { hear, checkout, collect, status } = await openServed(platform, fields)
  expect(await hear(CANCELLED)).toMatchObject([{ ...DUE, status: 'completed' }])
  // News that has nothing to do with money or dishes must not make the order drop out of what is
  // due.
  expect(await hear({ notes: 'Sorry' })).toMatchObject([DUE])
  expect(await status()).toMatchObject({ pendingOrders: 1, failures: [] })
  expect(await collect(await checkout())).toMatchObject({ total: 20 })
  expect([await hear({ notes: 'Bye' }), await status()]).toMatchObject([[], { failures: [] }])
})

// The cancellation arrives while a register holds the ticket. Holding it again with the same
// register must still answer that it hasn't ended, and the 20 can be collected.
test.each(MODES)('its ticket stays with the register that has it open: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { hear, checkout, collect, request } = await openServed(platform)
  const saleId = await checkout()
  const register = randomUUID()
  await request('sales:hold-ticket', { register, saleId })
  await hear(CANCELLED)
  expect(await request('sales:hold-ticket', { register, saleId })).toEqual({ end: null })
  expect(await collect(saleId)).toMatchObject({ total: 20 })
})

test.each(MODES)('staff can let it go without payment, and it stays away: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { hear, checkout, request, kitchenOrderId, sold, open, status } = await openServed(platform)
  const letGo = () => request('online-orders:accept-cancellation', kitchenOrderId)
  // Letting go is refused until the platform has told of the cancellation, so staff can't use it
  // to drop an ordinary unpaid order.
  await expect(letGo()).rejects.toThrow("This order isn't cancelled.")
  await hear(CANCELLED)
  const saleId = await checkout()
  const register = randomUUID()
  await request('sales:hold-ticket', { register, saleId })
  await expect(letGo()).rejects.toThrow('This order is open at a register.')
  // A null saleId makes the register let go of the ticket; while it held the ticket, the
  // cancellation couldn't be accepted.
  await request('sales:hold-ticket', { register, saleId: null })
  // The second call finds the remote status cancelled already and returns without closing anything
  // again.
  for (const _ of [1, 2]) await letGo()
  expect(await request('sales:get', saleId)).toMatchObject({ status: 'cancelled' })
  expect([await open(), await hear({ notes: 'Bye' })]).toEqual([[], []])
  // The one row in sales is the cancelled ticket from the checkout, not money taken.
  expect([(await status()).pendingOrders, sold()]).toEqual([0, 1])
  await expect(checkout()).rejects.toThrow('This order was cancelled.')
  // the customer pays after all
  const [paid] = await hear(PAID)
  // The late payment is booked as a second sale beside the cancelled ticket, and its 2000 cents
  // are then noted as cancelled, for somebody to settle.
  expect([paid?.unsettled?.cancelledCents, sold()]).toEqual([2000, 2])
})

test.each(MODES)(
  'paid online and then cancelled, it is sold, and somebody looks after the money: %o',
  async mode => {
    await using platform = await startTestPlatform(mode)
    const { hear, request, sold, open } = await openServed(platform)
    // Payment and cancellation come in one piece of news. The served soup is still sold for 20.00,
    // and the same 2000 cents stand as owed back, so the order isn't due from the customer.
    const [order] = await hear({ ...PAID, ...CANCELLED })
    expect(order).toMatchObject({ payment: 'paid', unsettled: { cancelledCents: 2000, amountCents: -2000 } })
    expect(order).not.toHaveProperty('isCancelledByCustomer')
    await request('online-orders:settle', order?.unsettled?.id)
    // Once settled, further news doesn't open the matter again or add another sale.
    expect([await hear({ notes: 'Bye' }), await open(), sold()]).toEqual([[], [], 1])
  },
)

test.each([
  { durable: true, by: 'the customer' },
  { durable: false, by: 'the customer' },
  { durable: false, by: 'staff' },
])(
  'what was served is due even if it came back for more and was cancelled then: %o',
  async ({ durable, by }) => {
    await using platform = await startTestPlatform({ durable })
    const { id, kitchenOrderId, hear, move, open, request } = await openServed(platform)
    // what the kitchen tells is on its way
    if (!durable) await expect.poll(() => platform.order(id).status).toBe('completed')
    // The cake brings the total from 20 to 32. More to make sends the finished kitchen order back
    // to pending.
    expect(await hear({ items: [SOUP, CAKE], total_amount: 32, status: 'received' })).toMatchObject([
      { status: 'pending' },
    ])
    await move(kitchenOrderId, 'preparing')
    if (by === 'staff') {
      await move(kitchenOrderId, 'cancelled')
      // The staff's cancellation has to reach the platform first, as the news after it is meant to
      // find the order cancelled there.
      await expect.poll(() => platform.order(id).status).toBe('cancelled')
      await hear({ notes: 'Oh' })
    } else await hear(CANCELLED)
    // Although the whole order is cancelled, the soup stays marked as made and the cake as added,
    // which tells what was served from what came later.
    expect(await open()).toMatchObject([
      {
        status: 'cancelled',
        isCancelledByCustomer: true,
        lines: [
          { productName: 'Soup', mark: 'made' },
          { productName: 'Cake', mark: 'added' },
        ],
      },
    ])
    expect(await request('restaurant-orders:list-for-kitchen')).toHaveLength(1)
  },
)

test.each(MODES)('what the customer never got is not due: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { open, sync, move } = await openTestCafe(platform)
  const id = platform.place({ ...TABLE, items: [SOUP] })
  await sync()
  // The order stops at ready and never reaches completed, so nothing was handed over and the
  // cancellation removes it from the open orders.
  await move((await open())[0]?.id ?? '', 'preparing', 'ready')
  platform.change(id, CANCELLED)
  for (const _ of [1, 2]) await sync()
  expect(await open()).toEqual([])
})

test('a platform that gives out no cancelled orders doesn’t keep the register from collecting', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { id, hear, checkout, collect, status, sync } = await openServed(platform)
  await hear(CANCELLED)
  const claims = { on: '/claims', times: 100 }
  platform.misbehave({ kind: 'answer', status: 503, body: {} }, claims)
  // With 503 the platform gives no answer about the claim, so checkout is refused and points to
  // another way out. The 409 below is an answer, and checkout goes on.
  await expect(checkout()).rejects.toThrow('press “Paid elsewhere” on this order')
  platform.behave()
  platform.misbehave({ kind: 'answer', status: 409, body: {} }, claims)
  await collect(await checkout())
  for (const _ of [1, 2]) await sync()
  expect(await status()).toMatchObject({ pendingOrders: 0, pendingPushes: 0, failures: [] })
  expect(platform.order(id).invoices).toEqual([])
})

test('a takeaway order that was cancelled before its cash counts isn’t thought to be paid', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const { request, sync, open, move, db } = cafe
  const shiftId = await startShift(cafe)
  const [atRegister, unsold] = [1, 2].map(() => platform.place({ items: [SOUP] }))
  // To the type checker, elements taken from a mapped array may be undefined; this narrows both
  // ids.
  if (!atRegister || !unsold) throw new Error('Two orders were placed')
  await sync()
  // one is open at a register when staff hand it over, and of the other only the platform says that
  const orderId = kitchenOrderIdOf(atRegister)
  const { saleId } = await request('online-orders:checkout', orderId)
  const register = randomUUID()
  await request('sales:hold-ticket', { register, saleId })
  await move(orderId, ...SERVED)
  // This comes after the checkout, which would be refused if claims failed already.
  platform.misbehave({ kind: 'answer', status: 503, body: {} }, { on: '/claims', times: 100 })
  platform.change(unsold, { status: 'completed' })
  await sync()
  for (const id of [atRegister, unsold]) platform.change(id, CANCELLED)
  await sync()
  platform.behave()
  await request('sales:hold-ticket', { register, saleId: null })
  for (const _ of [1, 2]) await sync()
  expect(await open()).toMatchObject([DUE, DUE])
  // The one row is the ticket opened at checkout, still suspended. Neither order became a
  // completed sale, which is why the shift shows no cash.
  expect(db.select().from(sales).all()).toMatchObject([{ status: 'suspended' }])
  expect(await request('shifts:get', shiftId)).toMatchObject({ cashSales: 0 })
})
