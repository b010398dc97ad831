/*
 * Checks that orders keep their state and their money when a shop goes from polling to durable
 * delivery, or back. A test brings an order to some point in one mode, calls changeMode, syncs,
 * and compares the open orders and the sales with what stood before. Update times are set by hand
 * where the order of states matters, since old states can arrive again after the change. Where the
 * platform hangs up, the result has to come from what the shop itself has stored.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import { sales } from '#main/sales/tables.ts'
import { noteRestored } from '#main/settings/index.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { cartOf, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestDelivery } from './delivery/test-delivery.ts'
import { kitchenOrderIdOf } from './order/kitchen-order-id.ts'
import { openTestPolling } from './polling/test-polling.ts'
import { onlineOrderInbox } from './tables.ts'
import { openTestCafe } from './test-cafe.ts'

const TEA = { product_name: 'Tea', quantity: 1, total_price: 5 }
const SERVED = ['preparing', 'ready', 'completed'] as const

/** As the platform writes times. */
const minutesAgo = (minutes: number): string =>
  new Date(Date.now() - minutes * 60_000).toISOString().slice(0, 19).replace('T', ' ')

// The three states are dated 60, 50 and 40 minutes ago, so they have a clear order when they are
// delivered again: one tea, three teas, then paid.
test('finished orders from before stay finished when the platform goes over to durable delivery', async () => {
  await using platform = await startTestPlatform()
  const { db, request, sync, open, move, changeMode, userDataFolder } = await openTestCafe(platform)
  const id = platform.place({ items: [TEA], updated_at: minutesAgo(60) })
  await sync()
  const three = { items: [{ ...TEA, quantity: 3, total_price: 15 }], total_amount: 15 }
  platform.change(id, { ...three, updated_at: minutesAgo(50) })
  await sync()
  const paid = { payment_status: 'paid', payment_method: 'card' }
  platform.change(id, { ...paid, updated_at: minutesAgo(40) })
  await sync()
  await move((await open())[0]?.id ?? '', ...SERVED)
  // The platform must have taken completed before the change of mode, or the order would come back
  // from it unfinished.
  await expect.poll(() => platform.order(id).status).toBe('completed')
  await sync()
  // polled orders weren't kept in the inbox once
  db.transaction(tx => tx.delete(onlineOrderInbox).run())
  // the order's states don't come on one page
  for (let i = 0; i < 100; i++) platform.place({ status: 'cancelled' })

  await changeMode()
  for (const _ of [1, 2]) await sync()
  // Two rounds, as the first may bring just part of the order's states.
  expect([await open(), (await request('online-orders:status')).failures]).toEqual([[], []])
  const [order] = (await request('online-orders:list')).filter(({ onlineOrderId }) => onlineOrderId === id)
  // 1500 cents are the three teas at 5 each, so the last state has won and not the first with its
  // 500.
  expect(order).toMatchObject({ onlineStatus: 'completed', totalCents: 1500, payment: 'paid' })

  // nor does the polled record count once the order has gone on
  platform.change(id, { items: [TEA], total_amount: 5, updated_at: minutesAgo(-1) })
  // A negative age dates this change a minute ahead, later than anything told before. One tea
  // instead of three takes 1500 down to 500 cents, hence the -1000.
  await sync()
  const [changed] = await open()
  expect(changed).toMatchObject({ status: 'completed', unsettled: { amountCents: -1000 } })
  // The shop carries on as a newly registered device. The order must come out equal to before,
  // with its -1000 neither lost nor counted twice.
  registerDevice(new DeviceKeyFile(getKeyFilePath(userDataFolder), keyring), platform.newDevice())
  for (const _ of [1, 2]) await sync()
  expect(await open()).toEqual([changed])
})

test('nor do they come back to a restored shop that has no records of the polling', async () => {
  await using platform = await startTestPlatform()
  const polled = await openTestPolling(platform)
  const id = platform.place({ items: [TEA], updated_at: minutesAgo(60) })
  // the order's states don't come on one page
  for (let i = 0; i < 100; i++) platform.place({ status: 'cancelled' })
  const two = [{ ...TEA, quantity: 2, total_price: 10 }]
  const paid = { payment_status: 'paid', payment_method: 'card' }
  platform.change(id, { items: two, total_amount: 10, ...paid, updated_at: minutesAgo(50) })
  await polled.pull()
  for (const status of SERVED) await polled.move(id, status)
  // Without the inbox rows, the restored shop can't tell from its own records what the polling had
  // seen.
  polled.db.transaction(tx => tx.delete(onlineOrderInbox).run())

  platform.durable = true
  // The delivery opens on the same database, so the kitchen's finished order is still there while
  // the platform's states are told anew.
  using restored = await openTestDelivery(platform, { db: polled.db })
  for (const _ of [1, 2]) await restored.poll()
  expect([await restored.kitchen(), restored.sync.diagnostics().failures]).toEqual([[], []])
})

test('a ticket that was opened while orders were polled is sold and reported after the change', async () => {
  await using platform = await startTestPlatform()
  const cafe = await openTestCafe(platform)
  const { request, sync, open, move, changeMode } = cafe
  await startShift(cafe)
  const id = platform.place({ items: [TEA] })
  await sync()
  const [order] = await open()
  // The ticket is made while orders are polled; the same saleId has to hold, sell and be reported
  // after the change.
  const { saleId } = await request('online-orders:checkout', order?.id)
  const hold = () => request('sales:hold-ticket', { register: randomUUID(), saleId })
  await changeMode()
  await sync()
  expect(await hold()).toEqual({ end: null })
  await move(order?.id ?? '', ...SERVED)
  await sync()
  await sell(cafe, await cartOf(cafe, saleId), { saleId, payments: [{ method: 'card', amount: 5 }] })
  await sync()
  // The platform's invoice carries the saleId from before the change, so it belongs to the old
  // ticket and not to a new one.
  expect(platform.order(id).invoices).toMatchObject([{ saleId, paymentMethods: ['card'] }])
})

test('what was handed over before durable delivery began stays due, and no cash is booked for it', async () => {
  await using platform = await startTestPlatform()
  const cafe = await openTestCafe(platform)
  const { db, sync, open, move, changeMode } = cafe
  const sold = () =>
    db
      .select()
      .from(sales)
      .all()
      .map(sale => sale.platformOrderId)
  // Completed orders that are still open are those handed over without a settled payment.
  const due = async () => (await open()).filter(({ status }) => status === 'completed').length
  const serve = (onlineOrderId: string) => move(kitchenOrderIdOf(onlineOrderId), ...SERVED)
  // 30 * 24 * 60 minutes are 30 days: an order finished long ago that the shop meets for the first
  // time.
  platform.place({ status: 'completed', updated_at: minutesAgo(30 * 24 * 60) })
  const [served, open1, open2, open3] = [
    platform.place(),
    platform.place(),
    platform.place(),
    platform.place(),
  ]
  await sync()
  await serve(served)
  await changeMode()
  for (const _ of [1, 2]) await sync()
  // The two due are the old order and the one served while polling. Neither may turn into a sale
  // when durable delivery begins.
  expect([sold(), await due()]).toEqual([[], 2])
  await serve(open1)
  await sync()
  // This one was handed over under durable delivery, so it is sold, while the two from before stay
  // due.
  expect([sold(), await due()]).toEqual([[open1], 2])

  // the platform loses it for a while
  await changeMode()
  await sync()
  await serve(open2)
  // the platform never hears of the last one
  platform.misbehave({ kind: 'hang-up' }, { on: 'PATCH', times: 1e9 })
  await serve(open3)
  await changeMode()
  for (const _ of [1, 2]) await sync()
  // open2 and open3 were both handed over while polling, one known to the platform and one not.
  // Both join the due ones, making four, and the sale of open1 stays the single one.
  expect([sold(), await due()]).toEqual([[open1], 4])
})

test('an order that was polled for a while is taken in cash again once durable delivery is back', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { sync, open, move, changeMode } = await openTestCafe(platform)
  const id = platform.place()
  await sync()
  // The words name the mode that each turn leads to: away from durable delivery and back to it.
  for (const _ of ['polled', 'durable']) {
    await changeMode()
    await sync()
  }
  // With the platform out of reach, taken in cash can't come from its answer; the shop has to
  // decide it by itself.
  platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
  await move(kitchenOrderIdOf(id), ...SERVED)
  expect(await open()).toMatchObject([{ payment: 'taken in cash' }])
})

test('no cash is booked either for what was handed over before, came back for more and was cancelled then', async () => {
  await using platform = await startTestPlatform()
  const { db, sync, open, move, changeMode } = await openTestCafe(platform)
  const id = platform.place({ items: [TEA] })
  await sync()
  await move(kitchenOrderIdOf(id), ...SERVED)
  await changeMode()
  const cake = { product_name: 'Cake', quantity: 1, total_price: 12 }
  // Each piece of news gets its own rounds, so the shop sees the added cake before the
  // cancellation and not both as one state.
  for (const news of [{ items: [TEA, cake] }, { status: 'cancelled' }]) {
    platform.change(id, news)
    for (const _ of [1, 2]) await sync()
  }
  expect(await open()).toMatchObject([{ payment: 'due', isCancelledByCustomer: true }])
  expect(db.select().from(sales).all()).toEqual([])
})

// Polling knows one tea for 5.00; durable delivery then brings three for 15.00. Back in polling,
// the older memory must not undo the newer state.
test.each([{ isRestored: false }, { isRestored: true }])(
  'what the polling remembers from before durable delivery is no news of an order: %o',
  async ({ isRestored }) => {
    await using platform = await startTestPlatform()
    const cafe = await openTestCafe(platform)
    await startShift(cafe)
    const id = platform.place({ items: [TEA], updated_at: minutesAgo(60) })
    await cafe.sync()
    // Marks the database as restored after the first state was polled, so the case also covers
    // states older than the restore.
    if (isRestored) cafe.db.transaction(noteRestored)
    await cafe.changeMode()
    const three = { items: [{ ...TEA, quantity: 3, total_price: 15 }], total_amount: 15 }
    platform.change(id, { ...three, updated_at: minutesAgo(50) })
    await cafe.sync()
    // The first café's jobs must stop before a second one opens on the same database and folder,
    // or both would work on the same orders.
    await cafe.jobs.stop()
    const { db, userDataFolder } = cafe
    const restarted = await openTestCafe(platform, { db, userDataFolder })
    // The platform goes silent before the change, so the order can be served by stored knowledge
    // alone.
    platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
    await restarted.changeMode()
    await restarted.move(kitchenOrderIdOf(id), ...SERVED)
    platform.behave()
    for (const _ of [1, 2]) await restarted.sync()
    expect(await restarted.open()).toEqual([])
    // 1500 cents prove that the sale used the three teas; the polling's old state would have given
    // 500.
    expect(db.select().from(sales).all()).toMatchObject([{ status: 'completed', totalCents: 1500 }])
  },
)
