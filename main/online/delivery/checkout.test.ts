/*
 * Plays a shop against a test platform to check how an online order is opened as a ticket, that is
 * a suspended sale, and what later news does to that ticket. The tests place an order, `poll` to
 * bring it into the inbox and `checkout` to open it; a later change on the platform reaches the
 * shop with the next poll. `sold()` gives the order's id, the sale's status and its total in
 * cents.
 */
import { expect, test } from 'vitest'
import type { Answer } from '#main/testing/loopback/answer.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { sell } from '#main/testing/test-sale.ts'
import { onlineOrderInbox } from '../tables.ts'
import { finishInKitchen, openTestDelivery } from './test-delivery.ts'

test('an order that is paid online while its ticket is open settles the ticket', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ orderType: 'dine-in' })
  await shop.poll()
  const ticket = await shop.checkout(id)
  // Opening an order twice gives the same ticket and leaves a single sale.
  expect([await shop.checkout(id), shop.sold()]).toEqual([ticket, [[id, 'suspended', 1150]]])
  const cart = await shop.cartOf(ticket)
  platform.change(id, { payment_status: 'paid', payment_method: 'card' })
  await shop.poll()
  // The suspended sale itself is completed: same total, no second row.
  expect(shop.sold()).toEqual([[id, 'completed', 1150]])
  // The same poll has already sent the invoice, under the ticket's own id.
  expect(platform.order(id).invoices).toMatchObject([{ saleId: ticket, paymentMethods: ['card'] }])
  // a cashier who still has it open hears why they may take no money
  await expect(sell(shop, cart, { saleId: ticket })).rejects.toThrow('This order is already paid.')
})

const PAID = { payment_status: 'paid', payment_method: 'wallet' }

// Each row holds the refusal, the order and event fields that cause it from the start, and the
// inbox columns that cause it later. `toThrow` matches part of a message, so the third reason may
// be just its beginning.
test.each([
  ['This order was cancelled.', { status: 'cancelled' }, {}, { remoteStatus: 'cancelled' }],
  ['This order is already paid.', PAID, {}, { paymentStatus: 'paid' }],
  ['This order must be checked on the ordering', {}, { reviewRequired: true }, { state: 'REVIEW' }],
] as const)('an order can’t be opened: %s', async (reason, order, event, news) => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const [closed, open] = [platform.place(order, event), platform.place()]
  await shop.poll()
  await expect(shop.checkout(closed)).rejects.toThrow(reason)

  // a pass takes the news in while the platform is asked for the order
  const change = (answer: Answer) => {
    // Without a `where` this changes every inbox row, the order being opened included. It is
    // committed before the answer goes back, so checkout must judge the row as it is after the
    // claim.
    shop.db.transaction(tx => tx.update(onlineOrderInbox).set(news).run())
    return answer
  }
  platform.misbehave({ kind: 'alter', change }, { on: '/claims' })
  await expect(shop.checkout(open)).rejects.toThrow(reason)
  // No sale is left behind, not even by the second attempt, which was refused only after the
  // platform had answered.
  expect(shop.sold()).toEqual([])
})

test('a ticket ends when its order is changed, and is opened anew with what was ordered', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const soup = { product_name: 'Soup', quantity: 1, total_price: 10 }
  const bread = { product_name: 'Bread', quantity: 2, total_price: 5 }
  const id = platform.place({ orderType: 'dine-in', items: [soup, bread] })
  await shop.poll()
  const ticket = await shop.checkout(id)
  const cart = await shop.cartOf(ticket)
  // Neither the new status nor the other sequence of the same lines alters what was ordered, so
  // the ticket stays.
  platform.change(id, { status: 'preparing', items: [bread, soup] })
  await shop.poll()
  expect(await shop.checkout(id)).toBe(ticket)

  // One more soup does alter it: 10 + 5 + 10 = 25, the 5 being the price of both breads.
  platform.change(id, { items: [soup, bread, soup], total_amount: 25 })
  await shop.poll()
  const [order] = await shop.request('restaurant-orders:list-open')
  expect(order).toMatchObject({ saleId: null, total: 25, lineCount: 3 })
  // The cart was taken from the ticket that has ended, so it can't be sold any more.
  await expect(sell(shop, cart, { saleId: ticket })).rejects.toThrow('Suspended sale could not be resumed.')
  expect(await shop.request('sales:get', await shop.checkout(id))).toMatchObject({ total: 25 })
})

test('a ticket comes to what its customer owes, and ends when that changes', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ total_amount: 35 })
  await shop.poll()
  const ticket = await shop.checkout(id)
  expect(await shop.request('restaurant-orders:list-open')).toMatchObject([{ total: 35, lineCount: 1 }])
  platform.change(id, { total_amount: 10 })
  await shop.poll()
  expect(await shop.checkout(id)).not.toBe(ticket)
  await finishInKitchen(shop, id)
  await shop.poll()
  // The ended ticket stays as a cancelled sale without its order: 35 is 3500 cents. The one opened
  // after the change carries 10, so 1000.
  expect(shop.sold()).toEqual([
    [null, 'cancelled', 3500],
    [id, 'completed', 1000],
  ])
})

test('the register takes no money for an order that has gone to another device', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  const saleId = await shop.checkout(id)
  const cart = await shop.cartOf(saleId)
  platform.change(id, {}, { processing: { deviceId: 'device-2', owned: false } })
  await shop.poll()
  // The message says that the order isn't assigned to this device.
  await expect(sell(shop, cart, { saleId })).rejects.toThrow('غير مسند لهذا الجهاز')
})

test('an order can’t be opened when another device has it or the platform is gone', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  const unreachable = "The ordering platform can't be reached."
  platform.misbehave({ kind: 'silence' })
  const opening = shop.checkout(id)
  // The claim must have arrived before the stop, or there would be no running request to break
  // off.
  await expect.poll(() => platform.requests.at(-1)?.call).toBe(`POST /claims/${id}`)
  shop.sync.stop()
  await expect(opening).rejects.toThrow(unreachable)
  await shop.poll()
  platform.misbehave({ kind: 'hang-up' })
  await expect(shop.checkout(id)).rejects.toThrow(unreachable)
  // Now the platform does answer, but for another device, which has a message of its own.
  platform.claim(id, platform.newDevice())
  await expect(shop.checkout(id)).rejects.toThrow('Another device is handling this order.')
  expect(shop.sold()).toEqual([])
})
