/*
 * Checks what is left to settle when an order changes after its invoice: dishes, total, a
 * cancellation or a second payment. openWithOrder places one order of tea and syncs, and its hear
 * passes on news and returns the first open order's unsettled amounts. These are in cents against
 * the invoice: positive when the customer owes more, negative when the shop owes money back. A
 * test's steps build on one another, so each expected amount includes the changes told before it.
 */
import { expect, test } from 'vitest'
import { countRows } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { cartOf, returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from '../test-cafe.ts'

const TEA = { product_name: 'Tea', quantity: 1, total_price: 5 }
const CAKE = { product_name: 'Cake', quantity: 1, total_price: 12 }
const PAID = { payment_status: 'paid', payment_method: 'card' }
const CANCELLED = { status: 'cancelled' }
const MODES = [{ durable: true }, { durable: false }]

/** A café with one order of a tea, and what it asks for once the platform has told its news. */
async function openWithOrder(platform: TestPlatform, fields: object) {
  const cafe = await openTestCafe(platform)
  const { request, sync, open } = cafe
  await startShift(cafe)
  // Fields given by a test come last and can replace the single tea. With PAID, the order is
  // invoiced by the time both rounds are over.
  const id = platform.place({ items: [TEA], ...fields })
  for (const _ of [1, 2]) await sync()
  return {
    ...cafe,
    id,
    async hear(news: Readonly<Record<string, unknown>>) {
      platform.change(id, news)
      await sync()
      // Takes the first open order, so it fits a café with one order; undefined means that nothing
      // is open or nothing is unsettled.
      const [order] = await open()
      return order?.unsettled
    },
    failures: async () => (await request('online-orders:status')).failures,
    /** At the register, for cash unless it says otherwise. */
    async collect(method: 'cash' | 'card' = 'cash') {
      const [order] = await open()
      const { saleId } = await request('online-orders:checkout', order?.id)
      return sell(cafe, await cartOf(cafe, saleId), { saleId, payments: [{ method, amount: 5 }] })
    },
  }
}

test.each(MODES)('an order that is cancelled after its invoice owes all of it back: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { id, hear, failures, open, request } = await openWithOrder(platform, PAID)
  // The invoice has 500 and the order now comes to 1700, so 1200 are missing.
  expect(await hear({ items: [TEA, CAKE], total_amount: 17 })).toMatchObject({ amountCents: 1200 })
  const unsettled = await hear(CANCELLED)
  // The cake was never invoiced, so its 1200 vanish with the cancellation and just the invoiced
  // 500 are owed back.
  expect(unsettled).toMatchObject({ items: [], cancelledCents: 500, amountCents: -500 })
  expect(await failures()).toEqual([
    { orderId: id, orderNumber: 1, error: 'ORDER_CANCELLED_AFTER_INVOICE -5.00' },
  ])
  // Equal as a whole, id included: unrelated news must not replace the entry that staff are about
  // to settle.
  expect(await hear({ notes: 'Sorry' })).toEqual(unsettled)
  await request('online-orders:settle', unsettled?.id)
  expect([await hear({ notes: 'Thanks' }), await open(), await failures()]).toEqual([undefined, [], []])
})

test('nor does the shop’s own cancellation keep the customer’s money, once the platform has taken it', async () => {
  await using platform = await startTestPlatform()
  const { open, move } = await openWithOrder(platform, PAID)
  await move((await open())[0]?.id ?? '', 'cancelled')
  // The poll asks again until the platform has taken the cancellation; before that there is no
  // amount to give back.
  await expect.poll(open).toMatchObject([{ status: 'cancelled', unsettled: { amountCents: -500 } }])
})

// Two teas are invoiced at 1000 cents. Returning one leaves 500 to give back, and returning both
// leaves nothing, so unsettled is missing.
test.each([
  { durable: true, returned: 1, left: { amountCents: -500 } },
  { durable: false, returned: 2, left: undefined },
])('what was returned before the order was cancelled is not owed again: %o', async ({ durable, ...of }) => {
  await using platform = await startTestPlatform({ durable })
  const cafe = await openWithOrder(platform, { ...PAID, items: [{ ...TEA, quantity: 2, total_price: 10 }] })
  const sale = await cafe.request('sales:get', (await cafe.open())[0]?.saleId)
  await returnGoods(cafe, sale, { [sale.lines[0]?.productId ?? '']: of.returned })
  expect(await cafe.hear(CANCELLED)).toEqual(of.left && expect.objectContaining(of.left))
})

test.each(MODES)('a customer who pays online while the cashier takes cash has paid twice: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { id, hear, failures, collect } = await openWithOrder(platform, {})
  await collect()
  const unsettled = await hear(PAID)
  expect(unsettled).toMatchObject({ items: [], paidAgainCents: 500, amountCents: -500 })
  expect(await failures()).toEqual([{ orderId: id, orderNumber: 1, error: 'ORDER_PAID_TWICE -5.00' }])
  // The added cake's 1200 are set against the 500 paid twice, which leaves 700 for the customer to
  // pay.
  expect(await hear({ items: [TEA, CAKE], total_amount: 17 })).toMatchObject({ amountCents: 700 })
  // Cancelled, the shop owes both payments: the 500 taken in cash and the 500 paid online.
  expect(await hear(CANCELLED)).toMatchObject({ amountCents: -1000 })
  // the platform has given its payment back
  expect(await hear({ payment_status: 'refunded' })).toMatchObject({ amountCents: -500 })
})

test.each(['cash', 'card'] as const)(
  'the platform’s answer to an invoice that was paid by %s is no second payment',
  async method => {
    await using platform = await startTestPlatform({ durable: true })
    const { id, collect, sync, open, failures, hear } = await openWithOrder(platform, {})
    await collect(method)
    // The rounds report the invoice and bring back the platform's own paid status, which must not
    // look like a new payment.
    for (const _ of [1, 2]) await sync()
    expect(platform.order(id)).toMatchObject({ payment_status: 'paid', payment_method: method })
    expect([(await open())[0]?.unsettled, await failures()]).toEqual([undefined, []])
    // a payment that was under way when the invoice was reported
    const late = method === 'cash' ? { amountCents: -500 } : undefined
    expect(await hear(PAID)).toEqual(late && expect.objectContaining(late))
  },
)

test.each(MODES)(
  'a total that changes after the invoice is settled, even if no dish has changed: %o',
  async mode => {
    await using platform = await startTestPlatform(mode)
    const { hear, open, request, failures } = await openWithOrder(platform, { ...PAID, total_amount: 20 })
    // The tea accounts for 5 of the 20, so 15 belong to no dish. Those 15 are what later totals
    // are compared with.
    expect(await open()).toMatchObject([{ total: 20, lineCount: 1 }])
    expect(await hear({ total_amount: 22 })).toMatchObject({ items: [], otherCents: 200, amountCents: 200 })
    const unsettled = await hear({ items: [TEA, CAKE], total_amount: 30 })
    // Tea and cake make 17 of the 30, leaving 13 beside the dishes, 2 less than before: 1200 - 200
    // = 1000.
    expect(unsettled).toMatchObject({ items: [{ amountCents: 1200 }], otherCents: -200, amountCents: 1000 })
    await request('online-orders:settle', unsettled?.id)
    // Settling made 30 the new base, so a total of 4 is 2600 cents below it, and a return to 30
    // leaves nothing to settle.
    expect(await hear({ total_amount: 4 })).toMatchObject({ amountCents: -2600 })
    expect(await hear({ total_amount: 30 })).toBeUndefined()
    expect(await failures()).toEqual([])
  },
)

test.each(MODES)('an order that was paid and then cancelled is not sold: %o', async mode => {
  await using platform = await startTestPlatform(mode)
  const { hear, open, failures, db } = await openWithOrder(platform, {})
  // Unlike an order that was served, this one is cancelled before anyone got it. Payment and
  // cancellation arrive together, so no sale is made and there is no invoice to correct.
  expect(await hear({ ...PAID, ...CANCELLED })).toBeUndefined()
  expect([await open(), await failures(), countRows(db, sales)]).toEqual([[], [], 0])
})
