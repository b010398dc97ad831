/*
 * Checks that a polled order becomes one sale at most, whether the cashier collects its ticket
 * first or the platform reports it paid first. Checkout opens a suspended sale for an unpaid
 * order, selling the cart completes it, and each pull brings what the platform has changed since,
 * which settles the ticket, ends it or leaves it alone. Later tests repeat this with an emptied
 * inbox, a backup, or a switch to durable delivery and back. Sales give amounts in whole units and
 * sold() in hundredths, so 25 appears there as 2500.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openDatabase } from '#main/runtime/index.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { cartOf, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestDelivery } from '../delivery/test-delivery.ts'
import { onlineOrderInbox, onlineOrderOutbox } from '../tables.ts'
import { openTestPolling } from './test-polling.ts'

/**
 * The platform gives the total of a line, so 20 for 2 soups becomes a unit price of 10. With the
 * bread, the order comes to 25.
 */
const SOUP = { product_name: 'Soup', quantity: 2, total_price: 20 }
const BREAD = { product_name: 'Bread', quantity: 1, total_price: 5 }
const PAID = { payment_status: 'paid' }

/** A shop that has polled an unpaid order and opened it at the register. */
async function openWithTicket(platform: TestPlatform) {
  const shop = await openTestPolling(platform)
  const id = platform.place({ items: [SOUP, BREAD] })
  await shop.pull()
  const saleId = shop.checkout(id)
  return { shop, id, saleId, cart: await cartOf(shop, saleId) }
}

test('an order that a cashier has collected is not invoiced again when the platform reports it paid', async () => {
  await using platform = await startTestPlatform()
  const { shop, id, saleId, cart } = await openWithTicket(platform)
  expect(cart.map(({ quantity, unitPrice }) => [quantity, unitPrice])).toEqual([
    [1, 5],
    [2, 10],
  ])
  // Opening the order again returns the ticket that is already open instead of making a second
  // one.
  expect(shop.checkout(id)).toBe(saleId)
  expect(shop.polling.diagnostics()).toEqual({ pendingOrders: 1, failures: [] })

  await sell(shop, cart, { saleId })
  expect(shop.polling.diagnostics()).toEqual({ pendingOrders: 0, failures: [] })
  expect(shop.polling.listOrders()).toMatchObject([{ saleId, saleLinked: true }])
  platform.change(id, PAID)
  // Pulls twice, so that neither the news of the payment nor a repeat of it adds a sale or an
  // invoice.
  for (let i = 0; i < 2; i++) await shop.pull()
  expect([shop.sold(), shop.invoices()]).toEqual([[[id, 2500]], 1])
  expect(() => shop.checkout(id)).toThrow('This order is already paid.')
  expect(shop.db.select().from(onlineOrderOutbox).all()).toEqual([])
})

test('an order that is paid online while its ticket is open settles the ticket', async () => {
  await using platform = await startTestPlatform()
  const { shop, id, saleId, cart } = await openWithTicket(platform)
  platform.change(id, PAID)
  // The pull completes the suspended sale itself, so the cart that the cashier still has open is
  // refused afterwards.
  await shop.pull()
  expect(await shop.request('sales:get', saleId)).toMatchObject({ status: 'completed', total: 25 })
  await expect(sell(shop, cart, { saleId })).rejects.toThrow('This order is already paid.')
  expect(shop.invoices()).toBe(1)
})

test.each([
  [{ payment_method: 'cash' }, 'cash', 5],
  [{ payment_method: 'card' }, 'card', 0],
  [{}, 'card', 0],
  [{ payment_method: '' }, 'card', 0],
])(
  'what is paid online as %o is recorded as %s, with the products of the ticket',
  async (fields, method, cashSales) => {
    await using platform = await startTestPlatform()
    const shop = await openTestPolling(platform)
    // The shop's own name and price of 4 differ from those of the order. The payment of 5 shows
    // that the customer's price holds, although the line is linked to the product.
    const product_id = await createProduct(shop, { name: 'شاي', sellingPrice: 4 })
    const shiftId = await startShift(shop)
    const id = platform.place({ items: [{ product_id, product_name: 'Tea', quantity: 1, total_price: 5 }] })
    await shop.pull()
    const saleId = shop.checkout(id)
    await shop.move(id, 'preparing')
    // Read before the payment arrives, to show that settling the ticket leaves the kitchen's lines
    // as they were.
    const [before] = await shop.request('restaurant-orders:list-open')
    platform.change(id, { ...PAID, ...fields })
    await shop.pull()
    expect(await shop.request('sales:get', saleId)).toMatchObject({
      status: 'completed',
      lines: [{ productId: product_id }],
      payments: [{ method, amount: 5 }],
    })
    // Cash adds its 5 to the shift's cash sales. A missing or empty method is taken as card and
    // adds 0.
    expect(await shop.request('shifts:get', shiftId)).toMatchObject({ cashSales })
    const [after] = await shop.request('restaurant-orders:list-open')
    expect(after?.lines).toEqual(before?.lines)
  },
)

// Spaces and capitals around the method's name don't matter, and a method other than cash is
// recorded as card.
test.each([
  ['wallet', 'card'],
  ['', 'card'],
  [' Cash ', 'cash'],
])('an order with a ticket that is paid by "%s" becomes a sale by %s', async (payment_method, method) => {
  await using platform = await startTestPlatform()
  const { shop, id, saleId } = await openWithTicket(platform)
  platform.change(id, { ...PAID, payment_method })
  await shop.pull()
  expect(await shop.request('sales:get', saleId)).toMatchObject({
    status: 'completed',
    payments: [{ method }],
  })
  expect(shop.polling.diagnostics().failures).toEqual([])
})

test('a ticket ends when its order is changed, and can’t be collected once that is cancelled', async () => {
  await using platform = await startTestPlatform()
  const { shop, id, saleId, cart } = await openWithTicket(platform)
  // A new status and table leave the items and the total as they were, so the open ticket still
  // fits.
  platform.change(id, { status: 'preparing', table_name: 'T7', orderType: 'dine-in' })
  await shop.pull()
  expect([shop.checkout(id), shop.kitchen()]).toEqual([saleId, ['طاولة T7 #1 preparing']])

  // Without the bread, a ticket of 25 would charge too much. It ends, and the next checkout opens
  // one of 20.
  platform.change(id, { items: [SOUP], total_amount: 20 })
  await shop.pull()
  await expect(sell(shop, cart, { saleId })).rejects.toThrow('Suspended sale could not be resumed.')
  const second = shop.checkout(id)
  expect(await shop.request('sales:get', second)).toMatchObject({ total: 20 })

  platform.change(id, { status: 'cancelled' })
  await shop.pull()
  // The second ticket was open before the cancellation, so the register has to refuse it as well.
  // The expected word is Arabic for cancelled.
  await expect(sell(shop, await cartOf(shop, second), { saleId: second })).rejects.toThrow('ملغي')
  expect(() => shop.checkout(id)).toThrow('This order was cancelled.')
  expect(shop.invoices()).toBe(0)
})

test('orders from before polled orders stood in the inbox are opened and sold too', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const [unpaid, paid] = [platform.place(), platform.place(PAID)]
  // Makes each insert of a sale fail, so the paid order is pulled but stays unsold until the
  // trigger is dropped.
  shop.db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "Sale" BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  await shop.pull()
  shop.db.execute('DROP TRIGGER "full"')
  // Leaves the orders in the kitchen and in the records, but without their rows in the inbox.
  shop.db.transaction(tx => tx.delete(onlineOrderInbox).run())

  const updated = await shop.reopen()
  const saleId = updated.checkout(unpaid)
  await updated.pull()
  // The suspended ticket is listed by sold() too, so both orders appear at 11.50. The check after
  // this one shows that the unpaid order isn't completed.
  expect(updated.sold().sort()).toEqual([unpaid, paid].map(id => [id, 1150]).sort())
  expect(await updated.request('sales:get', saleId)).toMatchObject({ status: 'suspended' })
})

test('unpaid orders from before then stay due once they are handed over', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const [early, late] = [platform.place(), platform.place()]
  await shop.pull()
  shop.db.transaction(tx => tx.delete(onlineOrderInbox).run())

  const updated = await shop.reopen()
  const serve = async (id: string) => {
    for (const status of ['preparing', 'ready', 'completed'] as const) await updated.move(id, status)
  }
  await serve(early) // before the first pull
  await updated.pull()
  // Served after a pull, unlike the other order. In both cases the money has to stay due.
  await serve(late)
  await updated.pull()
  expect(updated.polling.diagnostics().pendingOrders).toBe(2)
  expect(await updated.request('restaurant-orders:list-open')).toHaveLength(2)
})

test('a restored shop takes no money for what was paid since the backup', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const id = platform.place()
  await shop.pull()
  const backup = join(shop.userDataFolder, 'backup.db')
  // The copy has the order as unpaid. The sale that follows is made in the first database only.
  await shop.db.copyTo(backup)
  platform.change(id, PAID)
  await shop.pull()

  const db = openDatabase(backup)
  // The same folder goes to the restored shop, so the records in it can tell of the payment that
  // the copy lacks.
  const restored = await openTestPolling(platform, { db, userDataFolder: shop.userDataFolder })
  await restored.pull()
  expect(() => restored.checkout(id)).toThrow('This order is already paid.')
  // The order counts as settled although the copy has no sale for it, so nothing is sold again and
  // nothing is pending.
  expect([restored.sold(), restored.polling.diagnostics().pendingOrders]).toEqual([[], 0])
  db.close()
})

test('an order is sold once when the platform gets durable delivery, or loses it, while its ticket is open', async () => {
  await using platform = await startTestPlatform()
  const { shop, id, saleId } = await openWithTicket(platform)
  // Looks the order up at each call, because the answer changes as it passes between polling and
  // durable delivery.
  const isPolled = () => shop.polling.checkout.isPolled(shop.store.findMapping(id)?.kitchenOrderId ?? '')
  expect(isPolled()).toBe(true)
  platform.durable = true
  using delivery = await openTestDelivery(platform, { db: shop.db })
  await delivery.poll()
  // Durable delivery takes the order over together with its open ticket, so its checkout gives the
  // same sale.
  expect([isPolled(), await delivery.checkout(id)]).toEqual([false, saleId])
  expect(delivery.sync.diagnostics()).toEqual({ pendingOrders: 1, failures: [] })

  platform.durable = false
  // Checkout by polling takes the order back even before a pull, and still returns the ticket from
  // the start.
  expect(shop.checkout(id)).toBe(saleId)
  expect(isPolled()).toBe(true)
  platform.change(id, PAID)
  await shop.pull()
  expect([shop.sold(), shop.invoices()]).toEqual([[[id, 2500]], 1])

  platform.durable = true
  // The sale was completed while the order was polled. Durable delivery now gives the platform
  // that sale as the invoice instead of making another.
  await delivery.poll(true)
  expect(platform.order(id).invoices).toMatchObject([{ saleId }])
  expect(delivery.sync.diagnostics()).toEqual({ pendingOrders: 0, failures: [] })
})
