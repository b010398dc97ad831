/*
 * Runs a till against a test platform with durable delivery and checks what polling leaves behind:
 * inbox rows, kitchen orders, sales, receipts and invoices. Orders are placed or changed on the
 * platform first and poll then lets the till catch up, so the order of these calls decides which
 * events one pass sees. Some tests bend the platform's answers beforehand to repeat, reorder,
 * alter or cut them off. Assertions on positions rely on events being numbered from 1, one for
 * each order placed or changed.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { countRows } from '#main/runtime/index.ts'
import type { Answer } from '#main/testing/loopback/answer.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { onlineOrderInbox, onlineOrderSyncStates } from '../tables.ts'
import { openTestDelivery } from './test-delivery.ts'

test('an order that is paid online is cooked, sold once, and the platform hears of its invoice', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ orderType: 'dine-in', table_name: 'T4' })
  const synced = { ok: true, created: 0, updated: 0, skipped: 0, message: 'DURABLE_SYNCED' }
  expect(await shop.poll()).toEqual({ ...synced, created: 1 })
  expect(await shop.kitchen()).toEqual(['طاولة T4 #1 pending'])
  expect([platform.unconfirmed(), shop.sold()]).toEqual([[], []])
  expect(shop.sync.diagnostics().pendingOrders).toBe(1)

  platform.change(id, { status: 'ready', payment_status: 'paid', payment_method: 'card' })
  // The second round finds nothing new: an event that was read must not count again.
  for (const updated of [1, 0]) expect(await shop.poll()).toEqual({ ...synced, updated })
  expect(await shop.kitchen()).toEqual(['طاولة T4 #1 ready'])
  expect(shop.sold()).toEqual([[id, 'completed', 1150]])
  expect(platform.order(id).invoices).toMatchObject([{ totalCents: 1150, paymentMethods: ['card'] }])
  expect(shop.sync.listOrders()).toMatchObject([
    { onlineOrderId: id, onlineStatus: 'ready', posStatus: 'ready', syncState: 'LINKED', saleLinked: true },
  ])
  expect(shop.sync.status()).toMatchObject({ connection: 'connected', pendingPushes: 0, failed: 0 })
})

test.each(['repeat', 'reorder'] as const)(
  'pages that %s events leave each order once, as it is now',
  async kind => {
    await using platform = await startTestPlatform({ durable: true })
    using shop = await openTestDelivery(platform)
    // Three events for each order make 180: 1 to 60 placed, 61 to 120 preparing, 121 to 180 ready.
    // With 100 on an undisturbed page, the first order's states 1 and 61 share a page and 121
    // follows on the next, so an order is replaced both within a page and across pages.
    const ids = Array.from({ length: 60 }, () => platform.place())
    for (const status of ['preparing', 'ready']) for (const id of ids) platform.change(id, { status })
    platform.misbehave({ kind }, { on: 'GET /events', times: Infinity })
    for (let i = 0; i < 3; i++) await shop.poll()
    expect(countRows(shop.db, onlineOrderInbox)).toBe(60)
    expect(new Set((await shop.kitchen()).map(line => line.split(' ').at(-1)))).toEqual(new Set(['ready']))
    expect([countRows(shop.db, restaurantOrders), platform.unconfirmed()]).toEqual([60, []])
  },
)

/**
 * Expected code, what is wrong with the order, what is wrong with the event around it.
 */
const FAULTY = [
  ['DELIVERY_TENANT_MISMATCH', {}, { branch_id: 'another' }],
  ['UNSUPPORTED_DELIVERY_EVENT', {}, { payload_version: 2 }],
  ['UNSUPPORTED_DELIVERY_EVENT', {}, { seq: 'first' }],
  ['ONLINE_ORDER_VALIDATION', { items: [] }, {}],
  ['UNCONFIRMED_DELIVERY_EVENT', { awaiting_confirmation: 1 }, {}],
] as const

test('faulty events are told and asked for again, while those behind them arrive', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const position = () => {
    const { cursor, readUpTo } = shop.db.select().from(onlineOrderSyncStates).get() ?? {}
    return { cursor, readUpTo }
  }
  platform.place()
  const ids = FAULTY.map(([, order, event]) => platform.place(order, event))
  for (let i = 0; i < 150; i++) platform.place()
  expect(await shop.poll()).toMatchObject({ ok: true, created: 151, skipped: 5 })
  const failures = FAULTY.map(([error], index) => ({ orderId: ids[index], error }))
  expect(shop.sync.diagnostics().failures).toEqual(failures)
  // Event 1 is good, 2 to 6 are faulty, 7 to 156 are good. readUpTo passes the faulty ones so that
  // they don't block the rest, while cursor stays just below the lowest one held.
  expect(position()).toEqual({ cursor: 1, readUpTo: 156 })

  // after a restart, reading goes on where it was
  shop.sync.stop()
  platform.place()
  expect(await shop.poll()).toMatchObject({ created: 1, skipped: 0 })
  expect(platform.unconfirmed()).toEqual([2, 3, 4, 5, 6])

  // whatever was wrong with an order, its next event settles; an event without a number stays until it is withdrawn
  for (const id of ids) platform.change(id, { items: [{ quantity: 1 }], awaiting_confirmation: 0 })
  await shop.poll(true)
  // The new events 158 to 162 outrank the held ones, which then need only a receipt. That settles
  // 2, 3, 5 and 6; event 4 has no number to compare or confirm, so cursor stops at 3.
  expect([shop.sync.diagnostics().failures, platform.unconfirmed()]).toEqual([[failures[2]], [4]])
  expect(position()).toEqual({ cursor: 3, readUpTo: 162 })
  const withdraw = ({ body, ...answer }: Answer) => {
    const { events, ...scope } = Object(body)
    return {
      ...answer,
      body: { ...scope, events: events.filter(({ seq }: { seq: unknown }) => seq !== 'first') },
    }
  }
  // Two answers are altered because a poll asks for new events and, separately, for the held ones.
  // Event 4 is released once the page asked for by retryHeld leaves it out.
  platform.misbehave({ kind: 'alter', change: withdraw }, { on: 'GET /events', times: 2 })
  await shop.poll(true)
  expect([shop.sync.diagnostics().failures, position().cursor]).toEqual([[], 162])
})

test('a platform that refuses our receipts still gets its orders cooked and sold', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const order = { payment_status: 'paid', payment_method: 'card' }
  platform.place(order, { event_id: 'unknown to the platform itself' })
  for (let sold = 1; sold < 4; sold++) {
    // The 400 fails the receipts and with them the result, yet each round still stores and sells
    // one more order.
    expect(await shop.poll()).toMatchObject({ ok: false, created: 1, message: 'DELIVERY_HTTP_400' })
    expect(shop.sold()).toHaveLength(sold)
    platform.place(order)
  }
})

test('a thousand events leave the till its turn after each', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  for (let i = 0; i < 1000; i++) platform.place()
  let turns = 0
  let isOver = false
  const till = (async () => {
    // Counts turns of the event loop. The intake awaits one before each event; taking a whole page
    // in one go would leave far fewer than 1000.
    for (; !isOver; turns++) await setImmediate()
  })()
  expect(await shop.poll()).toMatchObject({ created: 1000 })
  isOver = true
  await till
  expect(turns).toBeGreaterThan(1000)
})

test('an order keeps its kitchen order, however it arrives again', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const [id, other] = [platform.place(), platform.place()]
  await shop.poll()
  // registered anew, the device is offered everything again
  using again = await openTestDelivery(platform, { db: shop.db, device: platform.newDevice() })
  platform.change(id, { status: 'cancelled' })
  expect(await again.poll()).toMatchObject({ created: 2 })
  // The namespace depends on the device, so two orders under two devices make four inbox rows, but
  // the rows of one order share its kitchen order.
  expect([countRows(shop.db, restaurantOrders), countRows(shop.db, onlineOrderInbox)]).toEqual([2, 4])
  // the earlier connection's row doesn't keep a cancelled order on the kitchen's list
  expect(await again.kitchen()).toEqual(['طلب سيارة #2 pending'])

  // nor one that was collected, although the platform doesn't know yet
  platform.change(other, { status: 'completed' })
  // The invoice can't reach the platform, and neither the sale nor the kitchen's list may depend
  // on that.
  platform.misbehave({ kind: 'hang-up' }, { on: '/push' })
  await again.poll()
  expect([again.sold(), await again.kitchen()]).toEqual([[[other, 'completed', 1150]], []])

  // a kitchen order that is gone is made anew, so that the order is cooked
  shop.db.transaction(tx => tx.delete(restaurantOrders).run())
  platform.change(other, { status: 'preparing' })
  expect(await again.poll()).toMatchObject({ updated: 1 })
  expect(await again.kitchen()).toEqual(['طلب سيارة #2 preparing'])
})
