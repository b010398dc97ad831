/*
 * Runs a café against a test platform to check what follows when staff mark an online order as
 * paid elsewhere. The order then counts as paid, makes no sale, and leaves the open list once the
 * kitchen has completed it. News that the platform sends later must appear as an amount to settle
 * instead of an invoice. Some tests mark an order that has been served, others one that is still
 * pending, and several run with the platform both durable and not.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { countRows } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { openTestCafe } from './test-cafe.ts'

const TABLE = { orderType: 'dine-in', table_name: 'T1' }
const paidBy = (payment_method: 'cash' | 'card') => ({ payment_status: 'paid', payment_method })
const SERVED = ['preparing', 'ready', 'completed'] as const

/** A table has ordered, and is served. */
async function openServed(durable: boolean) {
  // Not bound with "using" here, since that would stop the platform on return. Each test takes it
  // over and disposes of it.
  const platform = await startTestPlatform({ durable })
  const cafe = await openTestCafe(platform)
  const id = platform.place(TABLE)
  await cafe.sync()
  const [order] = await cafe.open()
  const kitchenOrderId = order?.id ?? ''
  const settle = () => cafe.request('online-orders:paid-elsewhere', kitchenOrderId)
  // Served but unpaid, the order stays open, which is where the tests start from.
  await cafe.move(kitchenOrderId, ...SERVED)
  const pending = async () => (await cafe.request('online-orders:status')).pendingOrders
  return { ...cafe, platform, id, kitchenOrderId, settle, pending }
}

test.each([{ durable: true }, { durable: false }])(
  'an order that was paid elsewhere leaves the list and is never invoiced: %o',
  async ({ durable }) => {
    const { platform, id, db, request, kitchenOrderId, settle, pending, ...cafe } = await openServed(durable)
    await using _ = platform
    expect([(await cafe.open()).length, await pending()]).toEqual([1, 1])
    // The second press must change nothing, as the single audit entry below shows.
    for (let i = 0; i < 2; i++) await settle()
    expect([await cafe.open(), await pending()]).toEqual([[], 0])
    // The full list still has the order, now as paid, though the open list has dropped it.
    expect(await request('online-orders:list')).toMatchObject([{ payment: 'paid' }])
    await expect(request('online-orders:checkout', kitchenOrderId)).rejects.toThrow(
      'This order is already paid.',
    )
    const audits = db.select().from(auditLogs).all()
    expect(audits.filter(({ action }) => action === 'online-order.paid-elsewhere')).toHaveLength(1)

    // the cash that staff have taken
    platform.change(id, paidBy('cash'))
    for (let i = 0; i < 2; i++) await cafe.sync()
    // Cash reported later is taken for the payment already marked, so it leaves nothing to settle.
    // A card payment, in the tests below, counts as a second one.
    expect([countRows(db, sales), await cafe.open()]).toEqual([0, []])
  },
)

test('its ticket ends, unless a register has that open', async () => {
  const { platform, request, kitchenOrderId, settle, ...cafe } = await openServed(false)
  await using _ = platform
  const { saleId } = await request('online-orders:checkout', kitchenOrderId)
  const register = randomUUID()
  await request('sales:hold-ticket', { register, saleId })
  // A ticket held by a register blocks the marking. Holding null releases it, and only then can
  // its sale be cancelled.
  await expect(settle()).rejects.toThrow('This order is open at a register.')
  await request('sales:hold-ticket', { register, saleId: null })
  await settle()
  expect(await request('sales:get', saleId)).toMatchObject({ status: 'cancelled' })
  expect(await cafe.open()).toEqual([])
})

test.each([{ durable: true }, { durable: false }])(
  'what comes after that is to be settled, and only that: %o',
  async ({ durable }) => {
    const { platform, id, db, request, kitchenOrderId, settle, ...cafe } = await openServed(durable)
    await using _ = platform
    await settle()
    // Changes the order on the platform, syncs, and returns the first open order, which is the
    // only one here.
    const hear = async (news: Readonly<Record<string, unknown>>) => {
      platform.change(id, news)
      for (let i = 0; i < 2; i++) await cafe.sync()
      return (await cafe.open())[0]
    }
    const tea = { product_name: 'Tea', quantity: 1, total_price: 5 }
    const items = [...(platform.order(id).items as object[]), tea]
    // The tea adds 5.00 to an order of 11.50. The total stays at what was paid, the 500 halalas
    // are listed apart, and the order is pending again because there is something to make.
    expect(await hear({ items, total_amount: 16.5 })).toMatchObject({
      status: 'pending',
      payment: 'paid',
      total: 11.5,
      unsettled: { items: [{ productName: 'Tea' }], amountCents: 500 },
    })
    // The 5.00 still owed doesn't reopen the checkout; it can only be settled.
    await expect(request('online-orders:checkout', kitchenOrderId)).rejects.toThrow(
      'This order is already paid.',
    )
    await cafe.move(kitchenOrderId, ...SERVED)
    // The card paid the whole 16.50, of which only 5.00 was owed: 500 - 1650 leaves 1150 halalas
    // to give back. That keeps the order open though the kitchen has completed it.
    expect(await hear(paidBy('card'))).toMatchObject({
      total: 11.5,
      unsettled: { paidAgainCents: 1650, amountCents: -1150 },
    })
    // With the order cancelled the tea is no longer owed, and both payments go back: 1150 + 1650 =
    // 2800.
    expect(await hear({ status: 'cancelled' })).toMatchObject({
      total: 11.5,
      unsettled: { items: [], cancelledCents: 1150, amountCents: -2800 },
    })
    expect(countRows(db, sales)).toBe(0)
  },
)

test.each([{ durable: true }, { durable: false }])(
  'while the kitchen makes it, it goes on doing so, and nothing is sold at the end: %o',
  async ({ durable }) => {
    await using platform = await startTestPlatform({ durable })
    const { db, request, sync, open, move } = await openTestCafe(platform)
    // a car that is handed over unpaid would be a cash sale
    const [car, table] = [platform.place({ vehicle_number: 4 }), platform.place(TABLE)]
    await sync()
    // Marked before the kitchen has begun, so both orders stay open and pending, but paid.
    for (const { id } of await open()) await request('online-orders:paid-elsewhere', id)
    const made = await open()
    expect(made).toMatchObject([
      { status: 'pending', payment: 'paid' },
      { status: 'pending', payment: 'paid' },
    ])
    const tea = { product_name: 'Tea', quantity: 1, total_price: 5 }
    platform.change(table, { items: [...(platform.order(table).items as object[]), tea] })
    platform.change(car, paidBy('card'))
    for (let i = 0; i < 2; i++) await sync()
    const changed = await request('restaurant-orders:list-for-kitchen')
    // The car's card payment is a second one for its full 11.50, while the table owes 5.00 for the
    // tea, which the kitchen sees marked as added.
    expect(changed).toMatchObject([
      { unsettled: { paidAgainCents: 1150 } },
      { lines: [{}, { productName: 'Tea', mark: 'added' }], unsettled: { amountCents: 500 } },
    ])
    // Each order needs both steps to leave the list: the kitchen completes it, and its change is
    // settled by the change's own id, not the order's.
    for (const { id, unsettled } of changed) {
      await move(id, ...SERVED)
      await request('online-orders:settle', unsettled?.id)
    }
    for (let i = 0; i < 2; i++) await sync()
    expect([countRows(db, sales), await open()]).toEqual([0, []])
  },
)

test('without the platform, the cashier is sent to the button that is there', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { request, sync, open } = await openTestCafe(platform)
  platform.place(TABLE)
  await sync()
  const [order] = await open()
  // The platform fails only from here on, as the sync before needs it to fetch the order.
  platform.misbehave({ kind: 'hang-up' }, { times: 100 })
  await expect(request('online-orders:checkout', order?.id)).rejects.toThrow('press “Paid elsewhere”')
  // Marking goes through while the platform hangs up, so it is a way out where the checkout is
  // refused. The order stays open because the kitchen still has to make it.
  await request('online-orders:paid-elsewhere', order?.id)
  expect(await open()).toMatchObject([{ status: 'pending', payment: 'paid' }])
})
