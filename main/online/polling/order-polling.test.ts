/*
 * Drives the polling against a test platform, from the first pull of an order to its sale, and
 * looks at the kitchen, the sales, the stored records and the requests the platform received.
 * Several tests reopen the shop or give it an older store file or another database, to show that
 * the records and the database make up for each other. The rest cover long queues, refused tokens,
 * broken answers and stopped pulls. Most results are read as a message followed by the created,
 * updated and skipped counts.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { STORE_FILE } from '../connection/online-orders-store.ts'
import { testMapping } from '../connection/test-mapping.ts'
import { openTestDelivery } from '../delivery/test-delivery.ts'
import { soldOrder } from '../test-cafe.ts'
import { openTestPolling } from './test-polling.ts'

test('an order goes to the kitchen, the platform hears of each step, and its payment becomes one sale', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const id = platform.place({ orderType: 'dine-in', table_name: 'T4' })
  expect(await shop.pull()).toEqual(['SYNCED', 1, 0, 0])
  expect(shop.kitchen()).toEqual(['طاولة T4 #1 pending'])

  await shop.move(id, 'preparing')
  expect(await shop.move(id, 'ready')).toBe(true)
  // Both moves are still to be reported at this point or on their way; after the flush the
  // platform must have heard of them in the order they were made.
  await shop.polling.flushPushes()
  expect(platform.order(id)).toMatchObject({ status: 'ready', statuses: ['preparing', 'ready'] })

  platform.change(id, { payment_status: 'paid', payment_method: 'cash' })
  expect(await shop.pull()).toEqual(['SYNCED', 0, 1, 0])
  // The next query starts at the time of the newest change, so the same order is delivered again.
  // Nothing about it is new, and it counts as skipped.
  expect(await shop.pull()).toEqual(['SYNCED', 0, 0, 1])
  const [record] = shop.store.listMappings()
  expect(record).toMatchObject({ onlineStatus: 'ready', posStatus: 'ready', saleLinked: true })
  const sale = await shop.request('sales:get', record?.saleId)
  expect(sale).toMatchObject({ total: 11.5, payments: [{ method: 'cash' }] })
  expect(shop.audit()).toEqual(['online-order.receive', 'online-order.link-sale'])
})

// The outcome names the counter that must be 1. A completed order is worth taking in only if it is
// paid, because then there is still a sale to record; it enters the kitchen list as completed
// already.
test.each([
  [{ status: 'cancelled', payment_status: 'paid' }, 'skipped', [], 0],
  [{ status: 'completed' }, 'skipped', [], 0],
  [{ awaiting_confirmation: 1 }, 'skipped', [], 0],
  [{ status: 'completed', payment_status: 'paid' }, 'created', ['طلب سيارة #1 completed'], 1],
])('an order that is first seen as %o is %s', async (fields, outcome, kitchen, sales) => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  platform.place(fields)
  expect(await shop.polling.pull()).toMatchObject({ ok: true, [outcome]: 1 })
  expect(shop.kitchen()).toEqual(kitchen)
  expect(shop.sold()).toHaveLength(sales)
})

test('the kitchen never goes back, and what the platform changes later is noted', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const id = platform.place({ notes: 'Hot' })
  await shop.pull()
  await shop.move(id, 'preparing')
  await shop.move(id, 'ready')
  // The platform falls behind the kitchen here. The change is counted as an update, but the
  // kitchen's own status stays at ready.
  platform.change(id, { status: 'preparing' })
  expect(await shop.pull()).toEqual(['SYNCED', 0, 1, 0])
  platform.change(id, { notes: 'Cold' })
  expect(await shop.pull()).toEqual(['SYNCED', 0, 1, 0])
  expect(shop.store.findMapping(id)).toMatchObject({
    posStatus: 'ready',
    orderNotes: { customerNote: 'Cold' },
  })

  // Cancelling is the exception: it reaches the kitchen even when the order is ready.
  platform.change(id, { status: 'cancelled' })
  await shop.pull()
  expect(shop.kitchen()).toEqual(['طلب سيارة #1 cancelled'])
})

test('a long queue is taken in over several pulls, and a restart goes on where the last one ended', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  // At 200 orders a page and five pages a pull, the first pull takes 1000 and leaves 200. Those
  // fill the sixth page completely, so only an empty seventh one ends the walk.
  for (let i = 0; i < 1200; i++) platform.place()
  expect(await shop.pull()).toEqual(['MORE_PENDING', 1000, 0, 0])
  // A start time worked out anew after the restart would be 07:01. The queries below must all say
  // 07:00, two hours before the first pull, since a page cursor goes with the time it was asked
  // for.
  await clock.advance(60_000)
  const restarted = await shop.reopen()
  expect(await restarted.pull()).toEqual(['SYNCED', 200, 0, 0])
  expect(shop.kitchen()).toHaveLength(1200)

  const queries = platform.requests.map(({ url }) => new URL(url, platform.url).searchParams)
  expect(new Set(queries.map(query => query.get('updated_since')))).toEqual(new Set(['2027-03-01 07:00:00']))
  expect(platform.requests[0]?.url).toBe(
    '/api/pos/orders?limit=200&updated_since=2027-03-01%2007%3A00%3A00&pagination=keyset-v1',
  )
  // Only now that the last page is read does the cursor move to the newest change, and the page
  // fields are cleared.
  expect(restarted.store.position).toEqual({
    cursor: '2027-03-01 09:00:00',
    pageCursor: null,
    pageLatest: null,
  })
})

test('what a crash left unwritten is found again, and nothing is made twice', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const file = join(shop.userDataFolder, STORE_FILE)
  // The store file as it was before the orders. Writing it back later loses the records and the
  // position, while the database keeps the kitchen orders and the sale.
  const written = readFileSync(file)
  const id = platform.place({ payment_status: 'paid' })
  const dropped = platform.place()
  await shop.pull()
  await shop.move(id, 'preparing')
  writeFileSync(file, written)
  // Changed while no record of the order exists, so the next pull has to find its kitchen order
  // through the database to cancel it.
  platform.change(dropped, { status: 'cancelled' })

  const second = await shop.reopen()
  // Both count as created because their records are new again. The kitchen still holds two orders,
  // and the audit below shows two receipts and one linked sale.
  expect(await second.pull()).toEqual(['SYNCED', 2, 0, 0])
  await second.polling.flushPushes()
  expect(second.kitchen()).toEqual(['طلب سيارة #1 preparing', 'طلب سيارة #2 cancelled'])
  expect(second.sold()).toEqual([[id, 1150]])
  expect(second.audit().sort()).toEqual([
    'online-order.link-sale',
    'online-order.receive',
    'online-order.receive',
  ])
  expect(platform.order(id).statuses).toEqual(['preparing'])

  // the record is written now, but a move isn't
  await second.polling.pull()
  await second.move(id, 'ready')
  const third = await second.reopen()
  await third.pull()
  await third.polling.flushPushes()
  expect(platform.order(id).statuses).toEqual(['preparing', 'ready'])
})

test('a sale that was recorded before a crash is linked to its order', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const id = platform.place()
  await shop.pull()
  // Records the sale directly, without the polling noting it on the order, as if the app had ended
  // between the two steps. The pull must then link this sale and not make a second one.
  const { saleId } = await shop.sales.platform.completeFromPlatformOrder(soldOrder(id))
  platform.change(id, { payment_status: 'paid' })
  await shop.pull()
  expect(shop.store.findMapping(id)).toMatchObject({ saleId, saleLinked: true })
  expect(shop.sold()).toHaveLength(1)
})

test('a restored shop gets the orders since its backup again, if they are open or paid', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const [cooking, changed, collected] = [platform.place(), platform.place(), platform.place()]
  await shop.pull()
  await shop.move(cooking, 'preparing')
  for (const status of ['preparing', 'ready', 'completed'] as const) await shop.move(collected, status)
  await shop.polling.flushPushes()
  await shop.pull()
  // Shares the folder with the records but has a database that knows none of the orders, like one
  // restored from an earlier backup.
  const restored = await openTestPolling(platform, { userDataFolder: shop.userDataFolder })
  platform.change(changed, { status: 'ready', payment_status: 'paid' })
  platform.place()
  expect(await restored.polling.pull()).toMatchObject({ message: 'SYNCED', created: 1, updated: 1 })
  // Order 3 is left out: it was collected, so nobody has to cook it, and it is not paid, so there
  // is nothing to sell.
  expect(restored.kitchen()).toEqual(['طلب سيارة #1 preparing', 'طلب سيارة #2 ready', 'طلب سيارة #4 pending'])
  expect(restored.sold()).toEqual([[changed, 1150]])
  // Orders 1 and 4 await payment; order 2 has just been sold.
  expect(restored.polling.diagnostics().pendingOrders).toBe(2)
  expect(await restored.request('sales:get', restored.checkout(cooking))).toMatchObject({ total: 11.5 })

  // the customer pays later for what was collected before
  platform.change(collected, { notes: 'Thanks' })
  await restored.pull()
  expect([restored.kitchen().length, restored.polling.diagnostics().pendingOrders]).toEqual([3, 2])
  platform.change(collected, { payment_status: 'paid' })
  await restored.pull()
  expect(restored.kitchen().at(-1)).toBe('طلب سيارة #3 completed')
  expect(restored.sold()).toContainEqual([collected, 1150])
})

test('however many orders come after it, an open or unpaid one stays listed, and the platform hears of it', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const [open, unpaid] = [platform.place(), platform.place({ orderType: 'dine-in' })]
  await shop.pull()
  for (const status of ['preparing', 'ready', 'completed'] as const) await shop.move(unpaid, status)
  // So many later records push the first two orders out of the store, which holds a limited
  // number. Listing them and reporting their moves must work without those records.
  for (let i = 0; i < 2000; i++)
    shop.store.upsertMapping(testMapping({ onlineOrderId: `later ${i}`, posStatus: 'completed' }))
  expect(shop.store.findMapping(unpaid)).toBeUndefined()
  const listed = shop.polling.listOrders().slice(0, 2)
  expect(new Set(listed.map(order => order.onlineOrderId))).toEqual(new Set([open, unpaid]))
  await shop.move(open, 'preparing')
  await shop.polling.flushPushes()
  expect(platform.order(open).statuses).toEqual(['preparing'])
})

test('orders that were delivered before the platform went back to polling are followed to their end', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using delivery = await openTestDelivery(platform)
  const [paid, opened, dropped] = [platform.place(), platform.place(), platform.place()]
  await delivery.poll()
  // This order already has a sale from the checkout. Its payment must complete that one, as the
  // last check shows, and not add another.
  const saleId = await delivery.checkout(opened)
  platform.durable = false
  // Polling is opened on the database that the delivery filled, so it meets kitchen orders it
  // didn't create.
  const shop = await openTestPolling(platform, { db: delivery.db })
  for (const id of [paid, opened]) platform.change(id, { status: 'completed', payment_status: 'paid' })
  platform.change(dropped, { status: 'cancelled' })
  await shop.pull()
  expect(await shop.request('restaurant-orders:list-open')).toEqual([])
  expect(shop.sold().sort()).toEqual([paid, opened].map(id => [id, 1150]).sort())
  expect(await shop.request('sales:get', saleId)).toMatchObject({ status: 'completed' })
})

test('the good orders behind bad ones arrive, and the log says what was wrong without quoting a customer', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const item = { product_name: 'Secret', quantity: 0, total_price: 5 }
  platform.place({ id: 'bad-1', notes: 'Secret', items: [item] })
  platform.place({ id: 'bad-2', status: 'Secret' })
  // Readable, so it is taken in, but its time must not become the cursor: the order placed after
  // this pull would lie before it and never be asked for.
  platform.place({ updated_at: '9999-12-31 00:00:00' })
  platform.place()
  // Two created are the order with the far time and the plain one behind it; two skipped are the
  // bad ones.
  expect(await shop.pull()).toEqual(['SYNCED', 2, 0, 2])
  platform.place()
  expect(await shop.polling.pull()).toMatchObject({ ok: true, created: 1 })
  // Still two lines after the second pull, as a fault is logged once. They name the field at fault
  // and not its value.
  expect(shop.logged).toEqual([
    expect.stringMatching(/^warn online order bad-1 skipped: ONLINE_ORDER_VALIDATION: items.0.quantity: /),
    expect.stringMatching(/^warn online order bad-2 skipped: ONLINE_ORDER_VALIDATION: status: /),
  ])
  expect(shop.logged.join()).not.toContain('Secret')
})

test('a refused token pauses the pulls until another one is saved, or for half an hour', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const token = platform.replacePosToken()
  // The platform is asked by the first pull alone; the other two give the same message from
  // memory.
  for (let i = 0; i < 3; i++) expect(await shop.pull()).toEqual(['POS_TOKEN_REJECTED', 0, 0, 0])
  expect(platform.requests).toHaveLength(1)
  expect(shop.logged).toEqual([
    'warn online orders pull failed: POS_TOKEN_REJECTED — paused until a new token is saved (retry in 30 min)',
  ])
  // Exactly half an hour ends the pause, because it holds only while less than that has passed.
  await clock.advance(30 * 60_000)
  await shop.pull()
  expect(platform.requests).toHaveLength(2)
  // A connection test takes no notice of the pause and asks the server.
  expect(await shop.polling.testConnection()).toEqual({ ok: false, message: 'POS_TOKEN_REJECTED' })

  // The pause belongs to the refused token, so a different one is tried at once.
  await shop.store.saveSettings({ token })
  expect(await shop.pull()).toEqual(['SYNCED', 0, 0, 0])
  expect(await shop.polling.testConnection()).toEqual({ ok: true, message: 'OK' })
})

// A good status isn't enough: a body that is no list fails too, under its own status number. The
// 200 empty entries make a full page without a next cursor, which fails once they have been passed
// over.
test.each([
  [{ kind: 'answer', status: 503, body: [] }, 'SERVER_HTTP_503'],
  [{ kind: 'answer', status: 200, body: {} }, 'SERVER_HTTP_200'],
  [{ kind: 'answer', status: 200, body: Array(200).fill({}) }, 'PAGINATION_UNSUPPORTED'],
  [{ kind: 'flood' }, 'The answer is too long.'],
  [{ kind: 'redirect', to: 'http://127.0.0.1:1/' }, 'unexpected redirect'],
] as const)('a pull that gets %o fails with %s and is made again', async (fault, message) => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  platform.place()
  platform.misbehave(fault)
  expect(await shop.polling.pull()).toMatchObject({ ok: false, message })
  expect(shop.store.telemetry.lastError).toBe(message)
  // The failed pull moved no position, so the order is asked for again and arrives.
  expect(await shop.pull()).toEqual(['SYNCED', 1, 0, 0])
})

test('a pull that is stopped halfway leaves the rest to the next one', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  // Fewer than a page, so the stop falls before the position is noted. The next pull gets the same
  // page again and must not double the orders already taken in.
  for (let i = 0; i < 150; i++) platform.place()
  const stop = new AbortController()
  const pull = shop.polling.pull(stop.signal)
  // Waits until the first order has arrived, so that the stop comes in the middle of the page.
  await expect.poll(() => shop.kitchen().length, { interval: 1 }).toBeGreaterThan(0)
  stop.abort()
  // A stop rejects; it is not reported as a failed pull.
  await expect(pull).rejects.toThrow('aborted')
  expect(shop.kitchen().length).toBeLessThan(150)
  await shop.pull()
  expect(shop.kitchen()).toHaveLength(150)
})
