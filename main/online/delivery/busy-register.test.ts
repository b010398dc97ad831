/*
 * Runs random acts of cashiers, customers and platform against one shop, many at the same time,
 * then lets everything settle and compares sales, invoices and kitchen orders. Single acts may be
 * refused on the way; what counts is the state at the end.
 */
import { setTimeout } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { sell } from '#main/testing/test-sale.ts'
import { onlineOrderInbox } from '../tables.ts'
import { openTestDelivery } from './test-delivery.ts'

const NEWS = [
  { payment_status: 'paid', payment_method: 'card' },
  { status: 'completed' },
  { notes: 'No sugar' },
  { items: [{ product_name: 'Soup', quantity: 1, total_price: 5 }] },
]

// SEED=7 npx vitest run busy-register plays another course of events
test('cashiers open, sell and cancel while orders are paid, changed and collected: each is sold once', async () => {
  const random = randomNumbers(Number(process.env.SEED ?? 20))
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const order = () => String(pick(random, platform.orders).id)
  const tickets: { saleId: string; cart: Awaited<ReturnType<typeof shop.cartOf>> }[] = []
  // The cart is kept as it was at checkout, so a later sale may come with one that the news has
  // outdated.
  async function open(): Promise<void> {
    const saleId = await shop.checkout(order())
    tickets.push({ saleId, cart: await shop.cartOf(saleId) })
  }
  // Polling and opening are listed three times each, so each is drawn in about 3 of 11 cases.
  const acts: (() => unknown)[] = [
    () => platform.place({ orderType: pick(random, ['dine-in', 'voice']) }),
    () => platform.change(order(), pick(random, NEWS)),
    () => platform.misbehave({ kind: 'slow', ms: random(30) }, { on: pick(random, ['/claims', '/events']) }),
    ...Array<() => unknown>(3).fill(() => shop.poll(true)),
    ...Array<() => unknown>(3).fill(open),
    async () => {
      const { saleId, cart } = pick(random, tickets)
      await sell(shop, cart, { saleId })
    },
    () => shop.request('sales:cancel', pick(random, tickets).saleId),
  ]

  // One order and one ticket have to exist first, or the acts would pick from empty lists.
  platform.place()
  await shop.poll()
  await open()
  const running: Promise<unknown>[] = []
  for (let i = 0; i < 400; i++) {
    // whoever comes too late is refused, and nothing else may fail
    const refused = (failure: unknown) => expect(failure).toMatchObject({ code: 'VALIDATION_FAILED' })
    // Not awaited, so that acts overlap. `Promise.try` turns an error thrown at once into a
    // rejection, which the same handler checks.
    running.push(Promise.try(pick(random, acts)).catch(refused))
    await setTimeout(random(3))
  }
  await Promise.all(running)
  platform.behave()
  // Without disturbances now, these polls finish what was left open.
  for (let i = 0; i < 30; i++) await shop.poll(true)

  // Grouped by order, so that a second completed sale shows as a length of 2.
  const sold = Map.groupBy(
    shop.sold().filter(([, status]) => status === 'completed'),
    ([id]) => id,
  )
  for (const { orderId, saleId, kitchenOrderId } of shop.db.select().from(onlineOrderInbox).all()) {
    const { payment_status: payment, status, orderType, invoices } = platform.order(orderId)
    // Paid orders are due, and completed ones unless they are dine-in: an unpaid dine-in order
    // that was completed expects [0, 0].
    const isDue = payment === 'paid' || (status === 'completed' && orderType !== 'dine-in')
    expect([sold.get(orderId)?.length ?? 0, invoices.length]).toEqual(isDue ? [1, 1] : [0, 0])
    // Also compares orders without a sale, where both sides have to agree on that.
    expect(findRow(shop.db, restaurantOrders, kitchenOrderId)?.saleId).toBe(saleId)
  }
  expect(shop.sync.listOrders()).toHaveLength(platform.orders.length)
})
