/*
 * Checks which kitchen cards stand apart because their order came before a restore or before the
 * till was connected, and that such orders are neither sold nor reported to the platform unasked.
 * Each test places orders on a test platform, syncs them into a cafe and reads the kitchen list
 * back as short strings. The test clock starts at 09:00 and orders are numbered as they are
 * placed, so an expected card follows from the timeline. A restore is played by copying the
 * database, carrying on, and then opening the copy with the same user data folder, whose records
 * can be newer than the copy.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import { countRows, openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { noteRestored } from '#main/settings/index.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { cartOf, sell, startShift } from '#main/testing/test-sale.ts'
import { kitchenOrderIdOf } from './order/kitchen-order-id.ts'
import { onlineOrderSyncStates } from './tables.ts'
import { openTestCafe } from './test-cafe.ts'

const MINUTE = 60_000
const PAID = { payment_status: 'paid', payment_method: 'card' }

type Cafe = Awaited<ReturnType<typeof openTestCafe>>

/** The kitchen's cards, with their age and why they stand apart. */
const cards = async ({ request }: Cafe) =>
  (await request('restaurant-orders:list-for-kitchen')).map(({ label, status, openedAt, placedBefore }) =>
    [label?.split(' ').at(-1), status, openedAt.slice(11, 16), placedBefore].filter(Boolean).join(' '),
  )

/** The shop as its backup has it, after the start that follows a restore. */
async function restore(cafe: Cafe, platform: Parameters<typeof openTestCafe>[0], backup: string) {
  // The first cafe's jobs have to end before a second cafe works in the same user data folder.
  await cafe.jobs.stop()
  const db = openDatabase(backup)
  // Leaves the time of the restore in the copy. Orders from before it count as possibly made, and
  // polled records are compared with it.
  db.transaction(noteRestored)
  return await openTestCafe(platform, { db, userDataFolder: cafe.userDataFolder })
}

test('after a restore, orders that may have been made stand apart, and putting them away sells nothing', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const known = platform.place()
  await cafe.sync()
  // The copy is taken at 09:00, when only the first order exists. The four orders placed at 09:10
  // are unknown to it.
  const backup = join(cafe.userDataFolder, 'backup.db')
  await cafe.db.copyTo(backup)

  await clock.advance(10 * MINUTE)
  const unpaid = platform.place()
  const paid = platform.place(PAID)
  // This order and the next have ended already and get no card, but they take the numbers 4 and 5.
  // The order placed at 09:25 is therefore #6.
  platform.place({ status: 'completed', ...PAID })
  platform.place({ status: 'cancelled' })
  await cafe.sync()
  await clock.advance(10 * MINUTE)
  const restored = await restore(cafe, platform, backup)
  await clock.advance(5 * MINUTE)
  platform.place() // while the shop can't be reached
  await clock.advance(5 * MINUTE)
  for (const _ of [1, 2]) await restored.sync()
  // The restore was at 09:20, so the order of 09:25 has no mark, although the shop first hears of
  // it at 09:30, together with the older ones.
  expect(await cards(restored)).toEqual([
    '#1 pending 09:00 restore',
    '#2 pending 09:10 restore',
    '#3 pending 09:10 restore',
    '#6 pending 09:25',
  ])

  await startShift(restored)
  // Counted before anything is put away. The order that was paid may have its sale by now, so the
  // later check is that the count stays the same, not that it is zero.
  const sold = countRows(restored.db, sales)
  const ids = (await restored.request('restaurant-orders:list-for-kitchen'))
    .filter(({ placedBefore }) => placedBefore)
    .map(({ id }) => id)
  // one is to be made after all, and two displays answer for the others at once
  await restored.move(ids[0] ?? '', 'preparing')
  // Both calls also name the order that has just moved to preparing. It keeps its card, now
  // without the mark, because staff have already answered for it. Whichever call comes second
  // finds the other two put away.
  await Promise.all([ids, ids].map(all => restored.request('restaurant-orders:put-away', all)))
  for (const _ of [1, 2]) await restored.sync()
  expect(await cards(restored)).toEqual(['#1 preparing 09:00', '#6 pending 09:25'])
  // Putting away ends the kitchen's work but not the debt. The unpaid order stays open as due,
  // while the paid one, ids[2], has left the list.
  expect(await restored.open()).toMatchObject([
    { status: 'preparing' },
    { status: 'pending' },
    { id: ids[1], status: 'completed', payment: 'due' },
  ])
  // nor is it sold once the platform calls it completed
  platform.change(unpaid, { status: 'completed' })
  platform.change(known, { notes: 'x' })
  for (const _ of [1, 2]) await restored.sync()
  expect(countRows(restored.db, sales)).toBe(sold)
  // The customer may still come for an order that was put away, so checkout opens a suspended
  // ticket for it.
  const { saleId } = await restored.request('online-orders:checkout', ids[1])
  expect(await restored.request('sales:get', saleId)).toMatchObject({ status: 'suspended' })

  // once the orders are polled, the platform hears of what the kitchen makes, and of nothing else
  await restored.changeMode()
  await restored.sync()
  await expect.poll(() => platform.order(known).statuses).toEqual(['preparing'])
  // This order was put away, and the empty list shows that the platform wasn't told it was
  // completed.
  expect(platform.order(paid).statuses).toEqual([])
})

test('a till that joins later keeps what was ordered before apart, and an outage or a new token does not', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  platform.place()
  await clock.advance(30 * MINUTE)
  const cafe = await openTestCafe(platform)
  await clock.advance(MINUTE)
  platform.place()
  await cafe.sync()
  // The till joins at 09:30, so the order of 09:00 is marked and the one of 09:31 isn't.
  const before = ['#1 pending 09:00 connection']
  expect(await cards(cafe)).toEqual([...before, '#2 pending 09:31'])

  // each of these is a new connection to the same orders
  const changes = [
    () => cafe.request('online-orders:save-settings', { token: platform.replacePosToken() }),
    () => cafe.changeMode(),
    () => cafe.changeMode(),
    async () =>
      registerDevice(new DeviceKeyFile(getKeyFilePath(cafe.userDataFolder), keyring), platform.newDevice()),
  ]
  // Each round places an order one minute before its change, the first at 09:32 with the change at
  // 09:33. If a change started the connection time anew, that order would be marked as placed
  // before it.
  for (const change of changes) {
    await clock.advance(MINUTE)
    platform.place()
    await clock.advance(MINUTE)
    await change()
    await cafe.sync()
  }
  expect(await cards(cafe)).toEqual([
    ...before,
    '#2 pending 09:31',
    '#3 pending 09:32',
    '#4 pending 09:34',
    '#5 pending 09:36',
    '#6 pending 09:38',
  ])
})

test('where orders are polled, the records know what the kitchen had made, and the platform hears of nothing put away', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const early = platform.place()
  await clock.advance(MINUTE)
  const cafe = await openTestCafe(platform)
  await clock.advance(MINUTE)
  const made = platform.place()
  const cooking = platform.place()
  await cafe.sync()
  const backup = join(cafe.userDataFolder, 'backup.db')
  await cafe.db.copyTo(backup)
  // These moves come after the backup, so the copy has both orders as pending and the records know
  // better. The finished one must not be made twice, which is why #2 has no card after the
  // restore.
  await cafe.move(kitchenOrderIdOf(made), 'preparing', 'ready', 'completed')
  await cafe.move(kitchenOrderIdOf(cooking), 'preparing')
  await clock.advance(MINUTE)
  // The copy doesn't have this order at all, but it was placed after the till joined and has a
  // record, so it comes back without a mark.
  platform.place()
  await cafe.sync()
  await expect.poll(() => platform.order(cooking).statuses).toEqual(['preparing'])

  await clock.advance(MINUTE)
  let restored = await restore(cafe, platform, backup)
  await restored.sync()
  expect(await cards(restored)).toEqual([
    '#1 pending 09:00 connection',
    '#3 preparing 09:02',
    '#4 pending 09:03',
  ])
  await restored.request('restaurant-orders:put-away', [kitchenOrderIdOf(early)])
  // Opens the same database again, this time without a restore, to show that a mere start neither
  // brings the put-away order back nor reports it.
  await restored.jobs.stop()
  restored = await openTestCafe(platform, { db: restored.db, userDataFolder: cafe.userDataFolder })
  for (const _ of [1, 2]) await restored.sync()
  // Waiting for this push to arrive gives a push for the put-away order time to arrive too, which
  // makes the empty list checked next meaningful.
  await restored.move(kitchenOrderIdOf(cooking), 'ready')
  await expect.poll(() => platform.order(cooking).statuses).toEqual(['preparing', 'ready'])
  expect(platform.order(early)).toMatchObject({ status: 'received', statuses: [] })
  expect(await restored.open()).toContainEqual(
    expect.objectContaining({ id: kitchenOrderIdOf(early), status: 'completed', payment: 'due' }),
  )
})

test('so does a till that moves to another branch', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  await cafe.sync()
  await clock.advance(2 * MINUTE)
  // Turns the stored sync state into that of another branch, so the next sync, at 09:02, counts as
  // the first connection to this one.
  cafe.db.transaction(tx =>
    tx.update(onlineOrderSyncStates).set({ branchId: 'earlier', namespace: 'earlier' }).run(),
  )
  // the till was connected by then, but to the earlier branch
  platform.place({ created_at: '2027-03-01 09:01:00' })
  await cafe.sync()
  // Placed at 09:02, the same minute in which the new branch was connected, and not marked.
  platform.place()
  await cafe.sync()
  expect(await cards(cafe)).toEqual(['#1 pending 09:01 connection', '#2 pending 09:02'])
})

test('polled orders that were served since the backup stay due, unless staff had the money', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const cafe = await openTestCafe(platform)
  await startShift(cafe)
  // Four orders, one for each ending: served and never paid, collected at the register, paid
  // elsewhere, and cancelled by the customer after it was served.
  const place = () => [1, 2, 3, 4].map(() => platform.place({ orderType: 'dine-in' }))
  const inBackup = place()
  await cafe.sync()
  const backup = join(cafe.userDataFolder, 'backup.db')
  await cafe.db.copyTo(backup)
  await clock.advance(MINUTE)
  const since = place()
  await cafe.sync()
  // The backup has the first four as not yet made, and doesn't have the other four.
  for (const ids of [inBackup, since]) {
    const [, collected, elsewhere, cancelled = ''] = ids.map(kitchenOrderIdOf)
    for (const id of ids) await cafe.move(kitchenOrderIdOf(id), 'preparing', 'ready', 'completed')
    const { saleId } = await cafe.request('online-orders:checkout', collected)
    await sell(cafe, await cartOf(cafe, saleId), { saleId })
    await cafe.request('online-orders:paid-elsewhere', elsewhere)
    // The kitchen's push has to reach the platform before the customer cancels. Arriving later, it
    // could overwrite the cancellation.
    await expect.poll(() => platform.order(ids[3] ?? '').status).toBe('completed')
    platform.change(ids[3] ?? '', { status: 'cancelled' })
    for (const _ of [1, 2]) await cafe.sync()
    expect(await cafe.open()).toContainEqual(expect.objectContaining({ id: cancelled, payment: 'due' }))
  }
  const due = async ({ open }: Cafe) =>
    (await open()).map(({ id, status, payment, isCancelledByCustomer }) =>
      [id, status, payment, isCancelledByCustomer].join(' '),
    )
  const before = await due(cafe)
  // Two of each four are due: the one that was never paid and the one that was cancelled after it
  // was served.
  expect(before).toHaveLength(4)

  // A record counts as older than the restore only if its time is strictly earlier. Without this
  // minute, the last records would carry the same time as the restore and the collected orders
  // could come back as due.
  await clock.advance(MINUTE)
  const restored = await restore(cafe, platform, backup)
  for (const _ of [1, 2]) {
    await restored.sync()
    expect(await due(restored)).toEqual(before)
  }
  // The sales of the collected orders stayed behind in the other database. None is made again for
  // them, nor for the orders that are still due.
  expect(countRows(restored.db, sales)).toBe(0)
})

test.each([{ durable: true }, { durable: false }])(
  'what a customer adds to an earlier order is new, whatever was made of the rest: %o',
  async mode => {
    using clock = testClock()
    await using platform = await startTestPlatform(mode)
    const ids = [1, 2].map(() => platform.place())
    const cake = { product_name: 'Cake', quantity: 1, total_price: 12 }
    const add = (id = '') => platform.change(id, { items: [...(platform.order(id).items as object[]), cake] })
    await clock.advance(MINUTE)
    const cafe = await openTestCafe(platform)
    await cafe.sync()
    const backup = join(cafe.userDataFolder, 'backup.db')
    await cafe.db.copyTo(backup)
    // Added at 09:01, before the restore of 09:02, so the cake may have been made as well and the
    // card stays apart.
    add(ids[0])
    await clock.advance(MINUTE)
    const restored = await restore(cafe, platform, backup)
    await restored.sync()
    const apart = ['#1 pending 09:00 connection', '#2 pending 09:00 connection']
    expect(await cards(restored)).toEqual(apart)
    await clock.advance(MINUTE)
    // Added at 09:03, after the restore, so the cake can't have been made yet. That takes the
    // whole card out of those that stand apart.
    add(ids[1])
    await restored.sync()
    expect(await cards(restored)).toEqual([apart[0], '#2 pending 09:00'])
    const [, changed] = await restored.request('restaurant-orders:list-for-kitchen')
    expect(changed?.lines).toMatchObject([{}, { productName: 'Cake', mark: 'added' }])
  },
)

test('a restored kitchen knows what was added to a polled order since the backup, and whether it was served', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const cafe = await openTestCafe(platform)
  const ids = [1, 2, 3].map(() => platform.place({ orderType: 'dine-in' }))
  const [, served = '', cameBack = ''] = ids.map(kitchenOrderIdOf)
  await cafe.sync()
  // Finished before the backup and without the cake, so the later addition has to bring it back as
  // pending.
  await cafe.move(cameBack, 'preparing', 'ready', 'completed')
  const backup = join(cafe.userDataFolder, 'backup.db')
  await cafe.db.copyTo(backup)
  await clock.advance(MINUTE)
  const cake = { product_name: 'Cake', quantity: 1, total_price: 12 }
  for (const id of ids) platform.change(id, { items: [...(platform.order(id).items as object[]), cake] })
  await cafe.sync()
  // Finished with the cake included. The restored shop learns of the cake again, and must not
  // reopen the order for it.
  await cafe.move(served, 'preparing', 'ready', 'completed')
  const listed = async ({ open }: Cafe) =>
    (await open())
      .map(({ status, total, lines, ...order }) => [order.label?.at(-1), status, total, lines.length])
      .sort()
  const before = await listed(cafe)
  // Each order starts as one line of 11.5, so the cake of 12 makes it two lines and 23.5.
  expect(before).toEqual([
    ['1', 'pending', 23.5, 2],
    ['2', 'completed', 23.5, 2],
    ['3', 'pending', 23.5, 2],
  ])
  await clock.advance(MINUTE)
  const restored = await restore(cafe, platform, backup)
  for (const _ of [1, 2]) await restored.sync()
  expect(await listed(restored)).toEqual(before)
})
