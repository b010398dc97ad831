/*
 * Checks when an order delivered by the platform becomes a sale, and that the platform gets one
 * invoice for it. The tests place and change orders on a simulated platform, poll until the shop
 * has read, claimed, sold and reported them, and compare the shop's sales with the platform's
 * invoices. Several of them break single calls on purpose, to show that a later poll makes up for
 * it without a second sale.
 */
import { expect, test } from 'vitest'
import type { Answer } from '#main/testing/loopback/answer.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { soldOrder } from '../test-cafe.ts'
import { finishInKitchen, openTestDelivery } from './test-delivery.ts'

test('customers who collect their order pay cash; tables wait for the cashier', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  // Neither is paid online. One gets a ticket at the register below, the other is left to the
  // shop.
  const [collected, opened] = [platform.place(), platform.place()]
  const served = platform.place({ orderType: 'dine-in' })
  await shop.poll()
  const ticket = await shop.checkout(opened)
  for (const id of [collected, opened, served]) await finishInKitchen(shop, id)
  await shop.poll()
  // Sorted on both sides, as the order of the two sales doesn't matter. Amounts are in cents.
  expect(shop.sold().sort()).toEqual(
    [
      [collected, 'completed', 1150],
      [opened, 'completed', 1150],
    ].sort(),
  )
  // The ticket that was open has become the sale; no other was made next to it.
  expect(platform.order(opened).invoices).toMatchObject([{ saleId: ticket, paymentMethods: ['cash'] }])
  expect(platform.order(collected).invoices).toMatchObject([{ paidCents: 1150, paymentMethods: ['cash'] }])
  // The table's order is still pending, which is no failure.
  expect(shop.sync.diagnostics()).toEqual({ pendingOrders: 1, failures: [] })
})

test('after a long time without a network, nothing is sold before all news are read', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  // Completed and unpaid, this order would be sold for cash as soon as the shop trusted what it
  // had read so far.
  const id = platform.place({ status: 'completed' })
  // More news than one poll reads, so the payment below is still unread after the first.
  for (let i = 0; i < 1000; i++) platform.place({ orderType: 'dine-in' })
  platform.change(id, { payment_status: 'paid', payment_method: 'card' })
  await shop.poll()
  // The order may be known by now, but not yet that it was paid by card.
  expect(shop.sold()).toEqual([])
  await shop.poll()
  expect(platform.order(id).invoices).toMatchObject([{ paymentMethods: ['card'] }])
})

test('of two devices, one gets an order and makes its sale', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using one = await openTestDelivery(platform)
  // A second shop with a device of its own, at the same platform.
  using other = await openTestDelivery(platform, { device: platform.newDevice() })
  const ids = Array.from({ length: 4 }, () =>
    platform.place({ payment_status: 'paid', payment_method: 'cash' }),
  )
  // Both poll at once, so that they compete for the same orders.
  for (let i = 0; i < 3; i++) await Promise.all([one.poll(), other.poll()])
  // Taken together, the sales name each id once: an order sold by both would make the list longer.
  expect([...one.sold(), ...other.sold()].map(([id]) => id).sort()).toEqual(ids.sort())
  for (const { invoices } of platform.orders) expect(invoices).toHaveLength(1)
})

test('what can never be sold keeps nobody waiting and is shown', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const claims = () => platform.requests.filter(({ call }) => call.startsWith('POST /claims/')).length
  // Placed before the order that can be sold, so that they stand in its way if failures block the
  // others.
  const inWallet = Array.from({ length: 7 }, () =>
    platform.place({ payment_status: 'paid', payment_method: 'wallet' }),
  )
  const paid = platform.place({ payment_status: 'paid', payment_method: 'card' })
  for (let i = 0; i < 4; i++) await shop.poll()
  expect(shop.sold()).toEqual([[paid, 'completed', 1150]])
  const error = 'PAYMENT_METHOD_REQUIRES_REVIEW'
  expect(shop.sync.diagnostics().failures).toEqual(inWallet.map(orderId => ({ orderId, error })).reverse())
  // Seven for the wallet orders and one for the paid one: over four polls, none is claimed twice.
  expect(claims()).toBe(8)
})

test('orders that always fail keep no other from being sold and reported', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const card = { payment_status: 'paid', payment_method: 'card' }
  // The blanks in the id get the sale refused, though the payment itself is fine.
  const refused = Array.from({ length: 6 }, (_, i) => platform.place({ ...card, id: `a blank ${i}` }))
  const hanging = platform.place(card)
  // Only the claim of this one order breaks off, and it does so each time.
  platform.misbehave({ kind: 'hang-up' }, { on: `/claims/${hanging}`, times: Infinity })
  const paid = platform.place(card)
  const collected = platform.place({ status: 'completed' })
  for (let i = 0; i < 3; i++) await shop.poll()
  // The latest order comes first here, and neither the refused ones nor the hanging one held it
  // up.
  expect(shop.sold().map(([id]) => id)).toEqual([collected, paid])
  expect([paid, collected].map(id => platform.order(id).invoices.length)).toEqual([1, 1])
  expect(shop.sync.diagnostics().failures).toEqual([
    { orderId: hanging, error: 'DELIVERY_CONNECTION_FAILED' },
    ...refused.toReversed().map(orderId => ({ orderId, error: 'SALE_REFUSED' })),
  ])
})

test('an order that was sold while orders were polled is claimed before its invoice is reported', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place()
  await shop.poll()
  // The sale is made past the delivery, so no claim exists when its invoice is due.
  const { saleId } = await shop.sales.platform.completeFromPlatformOrder(soldOrder(id))
  await shop.poll()
  expect(platform.order(id).invoices).toMatchObject([{ saleId }])
})

test('an invoice whose claim has ended is reported under a new one', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ payment_status: 'paid', payment_method: 'card' })
  // Replaces only the token and leaves the rest of the answer as it came, so the shop takes the
  // claim for a valid one.
  const change = ({ body, ...answer }: Answer) => ({
    ...answer,
    body: { ...Object(body), claimToken: 'ended' },
  })
  platform.misbehave({ kind: 'alter', change }, { on: '/claims' })
  await shop.poll()
  // The sale exists already; it is the report under the wrong token that failed.
  expect(shop.sync.diagnostics().failures).toEqual([{ orderId: id, error: 'CLAIM_MISMATCH' }])
  await shop.poll(true)
  // The second poll delivers that invoice, and nothing is left to push.
  expect([platform.order(id).invoices.length, shop.sync.status().pendingPushes]).toEqual([1, 0])
})

// The platform has handled the call, but the shop can't know and has to repeat it. Each step must
// therefore bear being done twice.
test.each(['POST /ack', 'POST /claims', 'POST /push', 'GET /events', 'POST /session'])(
  'the lost answer of %s doubles and loses nothing',
  async on => {
    await using platform = await startTestPlatform({ durable: true })
    using shop = await openTestDelivery(platform)
    const id = platform.place({ payment_status: 'paid', payment_method: 'card' })
    platform.misbehave({ kind: 'lose-answer' }, { on })
    for (let i = 0; i < 3; i++) await shop.poll(true)
    expect(shop.sold()).toEqual([[id, 'completed', 1150]])
    // One invoice despite the repetition, and no news left unconfirmed.
    expect([platform.order(id).invoices.length, platform.unconfirmed()]).toEqual([1, []])
    expect(shop.sync.status()).toMatchObject({ lastError: null, pendingPushes: 0 })
  },
)
