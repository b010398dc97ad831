/*
 * Exercises sales that wait unpaid as tickets: who sees them, how one is cancelled or completed,
 * and what changes when an online order stands behind one. Each test opens its own register, and
 * the tickets are put straight into the database by insertTicket, because the request to suspend a
 * cart is refused. From there the tests go through requests or sell as the register does, or
 * through sellForPlatform, which names the order itself. Results are checked in the answers and
 * also in the rows, audit entries and events left behind.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { completeSaleInputSchema } from '#contract/sales.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { onlineOrderOutbox } from '#main/online/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { type InboxFields, insertInboxRow } from '#main/testing/test-inbox.ts'
import { saleInput, sell, startShift, type TestSale } from '#main/testing/test-sale.ts'
import { sales } from '../tables.ts'
import { insertTicket, lastAudit, openTestRegister, saleEvents, type TestRegister } from '../test-register.ts'
import { registerSuspendRefusal } from './suspend-refusal.ts'

/**
 * NOW and EARLIER lie an hour apart, so a time that was kept can be told from one that was set
 * during the test.
 */
const NOW = '2027-03-01T09:00:00.000Z'
const EARLIER = '2027-03-01T08:00:00.000Z'

/** An unpaid order that this device has claimed. */
const receiveOrder = ({ db }: TestRegister, fields: InboxFields): void =>
  db.transaction(tx => insertInboxRow(tx, 'k', {}, { orderId: 'order-1', state: 'LINKED', ...fields }))

/** Sells one tea as online ordering does. */
async function sellForPlatform(shop: TestRegister, platformOrderId: string, fields?: TestSale) {
  // The service is called directly here, so the input is parsed by the contract's schema first.
  // The order id goes in a separate argument, outside the parsed input.
  const input = completeSaleInputSchema.parse(await saleInput(shop, [{ productId: shop.tea }], fields))
  return (await shop.sales.sale.complete(input, shop.owner, { platformOrderId })).sale
}

test('a cashier lists their own tickets and a manager all, the last changed first', async () => {
  const shop = await openTestRegister()
  const sami = await shop.signIn('sami')
  const owners = insertTicket(shop, { updatedAt: NOW })
  const samis = insertTicket(shop, {
    cashierUserId: sami.id,
    suspendedLabel: 'Table 4',
    createdAt: EARLIER,
    updatedAt: EARLIER,
  })
  // Belongs to the cashier too, so its absence from both lists below shows that the status is
  // checked as well as the owner.
  insertTicket(shop, { cashierUserId: sami.id, status: 'cancelled' })
  // The cashier is still signed in, so the owner's ticket must be missing although it changed
  // later. The total and the line count come from the defaults of insertTicket.
  expect(await shop.request('sales:list-suspended')).toEqual([
    {
      id: samis,
      label: 'Table 4',
      saleType: 'cash',
      customer: null,
      total: 11.5,
      lineCount: 1,
      createdAt: EARLIER,
      updatedAt: EARLIER,
    },
  ])
  // The sign-in alone changes the answer: now both tickets appear, the one changed at 09:00 before
  // the one changed at 08:00.
  await shop.signIn('owner')
  expect((await shop.request('sales:list-suspended')).map(ticket => ticket.id)).toEqual([owners, samis])
})

test('cancelling keeps the lines, and only a ticket can be cancelled', async () => {
  // Declared with "using", so the clock is disposed of when the test's scope ends, even if an
  // expectation fails.
  using _clock = testClock(NOW)
  const shop = await openTestRegister()
  const id = insertTicket(shop)
  const cancelled = await shop.request('sales:cancel', id)
  expect(cancelled).toMatchObject({
    status: 'cancelled',
    invoiceNumber: null,
    lines: [{ productName: 'Tea' }],
  })
  // A later read must equal the answer to the cancelling, so that answer can't hold anything that
  // wasn't stored.
  expect(await shop.request('sales:get', id)).toEqual(cancelled)
  expect(findRow(shop.db, sales, id)?.cancelledAt).toBe(NOW)
  expect(lastAudit(shop.db, 1)).toMatchObject([{ action: 'sale.cancel', entity: 'Sale', entityId: id }])
  expect(saleEvents(shop.db)).toEqual([
    { kind: 'sale cancelled', entityId: id, payload: { id, status: 'cancelled', cancelledAt: NOW } },
  ])

  // Neither the cancelled ticket nor a sale completed at once is a ticket any more, so both must
  // be refused for cancelling and for resuming alike.
  const sale = await sell(shop, [{ productId: shop.tea }])
  for (const saleId of [id, sale.id]) {
    await expect(shop.request('sales:cancel', saleId)).rejects.toThrow(
      'Only suspended sales can be cancelled.',
    )
    await expect(sell(shop, [{ productId: shop.tea }], { saleId })).rejects.toThrow(
      'Suspended sale could not be resumed.',
    )
  }
  // An id without a sale gets a code of its own instead of the message about the status.
  await expect(shop.request('sales:cancel', 'unknown')).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })
})

test('a completed ticket keeps its id, cashier and order, and gets the new cart and the shift', async () => {
  using _clock = testClock(NOW)
  const shop = await openTestRegister()
  const saleId = insertTicket(shop, {
    platformOrderId: 'order-1',
    suspendedLabel: 'Table 4',
    notes: 'Old',
    createdAt: EARLIER,
  })
  // The ticket is the owner's, but another user completes it. The sale must keep the owner as its
  // cashier, while the audit entry names the user who acted.
  const sami = await shop.signIn('sami')
  const shiftId = await startShift(shop)
  expect(await sell(shop, [{ productId: shop.bread, quantity: 2 }], { saleId })).toMatchObject({
    id: saleId,
    status: 'completed',
    invoiceNumber: 'INV-000001',
    suspendedLabel: null,
    notes: null,
    cashier: { id: shop.owner.id },
    createdAt: EARLIER,
    completedAt: NOW,
    lines: [{ productName: 'Bread', quantity: 2 }],
    payments: [{ amount: 11.5 }],
  })
  expect(findRow(shop.db, sales, saleId)).toMatchObject({ platformOrderId: 'order-1', shiftId })
  // The new cart replaces the lines of the ticket, and no modifier rows may be left over from
  // them.
  expect(shop.db.all(sql`SELECT * FROM "SaleLineModifier"`)).toEqual([])
  // Stock follows the final cart only: two of bread leave 8 of 10, and the tea that stood on the
  // ticket stays at 10.
  expect([shop.tea, shop.bread].map(id => balanceOf(shop.db, id))).toEqual([10, 8])
  expect(lastAudit(shop.db, 1)).toMatchObject([{ action: 'sale.complete', actorUserId: sami.id }])
})

// Each row changes one field of an order that could otherwise be collected, so each of these alone
// must be enough for a refusal.
test.each([
  { remoteStatus: 'cancelled' },
  { paymentStatus: 'paid' },
  { state: 'REVIEW' },
  { processingDeviceId: 'another' },
  { state: 'OBSERVER' },
] as const)('the register may not collect an order with %o, but online ordering may', async standing => {
  const shop = await openTestRegister()
  const saleId = insertTicket(shop, { platformOrderId: 'order-1' })
  receiveOrder(shop, { ...standing, saleId })
  // Comparing all rows before and after shows that the refusal leaves no trace, such as a used
  // invoice number or a payment.
  const before = allRows(shop.db)
  await expect(sell(shop, [{ productId: shop.tea }], { saleId })).rejects.toThrow('يجب مراجعة حالة الطلب')
  expect(allRows(shop.db)).toEqual(before)
  // The same ticket, still untouched, can be completed once the sale comes with the order's id.
  expect(await sellForPlatform(shop, 'order-1', { saleId })).toMatchObject({
    id: saleId,
    status: 'completed',
  })
})

test('the platform gets one event for each completed sale of an order in the inbox', async () => {
  using _clock = testClock(NOW)
  const shop = await openTestRegister()
  const cart = [{ productId: shop.tea }]
  for (const orderId of ['paid', 'collected', 'cancelled']) receiveOrder(shop, { orderId })
  const ticket = insertTicket(shop, { platformOrderId: 'collected' })
  // The inbox row can be linked only now, because the ticket's id isn't known until it has been
  // inserted.
  shop.db.execute(`UPDATE "OnlineOrderInbox" SET "saleId" = '${ticket}' WHERE "orderId" = 'collected'`)
  await shop.request('sales:cancel', insertTicket(shop, { platformOrderId: 'cancelled' }))
  await sellForPlatform(shop, 'not-in-the-inbox')
  await sell(shop, cart)
  const paid = await sellForPlatform(shop, 'paid')
  await sell(shop, cart, { saleId: ticket })
  // Writes each status over itself. A sale that was completed before must not cause a second event
  // through such an update.
  shop.db.execute(`UPDATE "Sale" SET "status" = "status"`)

  const event = (orderId: string, saleId: string) => ({
    namespace: 'here',
    orderId,
    kind: 'invoice.completed',
    payloadJson: JSON.stringify({ saleId }),
    status: 'PENDING',
    attemptCount: 0,
    nextRetryAt: NOW,
    createdAt: NOW,
    updatedAt: NOW,
  })
  // Two events remain of five sales: the cancelled ticket, the order missing from the inbox and
  // the sale without an order yield none. The array must match in length and order, so an extra
  // event would fail here.
  expect(shop.db.select().from(onlineOrderOutbox).all()).toMatchObject([
    event('paid', paid.id),
    event('collected', ticket),
  ])
  // One order can have only one sale, so a second one for 'paid' fails when it is saved.
  await expect(sellForPlatform(shop, 'paid')).rejects.toThrow('Sale could not be saved (P2002)')
})

test('a request to suspend a cart is refused', async () => {
  const { router } = await openTestRegister()
  registerSuspendRefusal(router)
  // The expected text is the start of a JSON object without its closing brace, so further fields
  // may follow the message.
  await expect(router.request('sales:suspend', {}, () => {})).rejects.toThrow(
    '{"code":"AUTH_FORBIDDEN","message":"Suspend feature has been removed."',
  )
})
