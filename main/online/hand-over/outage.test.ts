/*
 * Orders are handed over while the test platform hangs up on the till, and the tests check what
 * becomes of the cash once the two can talk again. Most of them go through openInOutage, which
 * lets the orders arrive, cuts the network and only then serves them and changes them on the
 * platform. The test then acts for the staff, calls endOutage and compares the sales table, the
 * shift's figures, the journal and the list of open orders. Counting a shift, answering an
 * unsettled order and syncing can come in different orders, and the order chosen is usually what a
 * test is about.
 */
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { finishInKitchen, openTestDelivery } from '../delivery/test-delivery.ts'
import { openTestCafe } from '../test-cafe.ts'

/**
 * Prices are in whole units, and fields that end in Cents hold a hundred times as much: tea and
 * cake come to 38, which is 3800 cents.
 */
const TEA = { product_name: 'Tea', quantity: 1, total_price: 20 }
const CAKE = { product_name: 'Cake', quantity: 1, total_price: 18 }
const JUICE = { product_name: 'Juice', quantity: 1, total_price: 10 }
const PAID = { payment_status: 'paid', payment_method: 'card' }
/**
 * The statuses are walked in this order, and an order that is still due counts as taken in cash
 * only after the whole walk.
 */
const SERVED = ['preparing', 'ready', 'completed'] as const

/** What four customers do while the network is away, and what is to be settled then. */
const NEWS = [
  { news: { status: 'cancelled' }, amountCents: -3800 },
  { news: PAID, amountCents: -3800 },
  { news: { items: [TEA], total_amount: 20 }, amountCents: -1800 },
  { news: { items: [TEA, CAKE, JUICE], total_amount: 48 }, amountCents: 1000 },
]

type Cafe = Awaited<ReturnType<typeof openTestCafe>>

/** Orders of 38.00 are handed over in an outage, in which the customers change them. */
async function openInOutage(platform: TestPlatform, changes: readonly { news: object }[] = NEWS) {
  // The books and the shift both start with 100 in cash, so four orders of 38 make 100 + 152 = 252
  // the cash to expect.
  const cafe = await openTestCafe(platform)
  await cafe.request('accounting:enable', { openingCash: 100, openingBank: 0 })
  const shiftId = await startShift(cafe, 100)
  const ids = changes.map(() => platform.place({ items: [TEA, CAKE] }))
  // The orders have to reach the till before the network goes, as there would be nothing to hand
  // over otherwise.
  await cafe.sync()
  // The count is so high that the fault can't run out by itself: it lasts until behave is called.
  platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
  for (const { id } of await cafe.open()) await cafe.move(id, ...SERVED)
  // The customers' changes come after the hand-over and reach only the platform, so the till has
  // asked for 38 by then. The ids are in the order of the changes, which pairs each order with its
  // news.
  for (const [place, { news }] of changes.entries()) platform.change(ids[place] ?? '', { ...news })
  return { ...cafe, shiftId, ids }
}

async function endOutage(platform: TestPlatform, { sync }: Cafe): Promise<void> {
  platform.behave()
  // A second pass gives work that hangs on the outcome of the first a chance to finish before
  // anything is checked.
  for (let i = 0; i < 2; i++) await sync()
}

/**
 * Rows of every status are returned, so a surplus sale shows up even if it was never completed.
 */
const soldIn = ({ db }: Pick<Cafe, 'db'>) =>
  db
    .select()
    .from(sales)
    .all()
    .map(({ status, totalCents, shiftId }) => [status, totalCents, shiftId])

/** The journal without its opening entry, oldest first. */
async function booksOf({ request }: Pick<Cafe, 'request'>): Promise<string[]> {
  // Reconciling first lets the journal reflect what has happened up to this call. Tests also call
  // this helper midway just for that effect.
  await request('accounting:reconcile')
  const { items } = await request('accounting:journal', { pageSize: 100 })
  // A debit comes out positive and a credit negative, so cash that leaves the drawer reads "Cash
  // on hand -3800".
  const lineOf = ({ accountNameEn, debitCents, creditCents }: (typeof items)[number]['lines'][number]) =>
    `${accountNameEn} ${debitCents - creditCents}`
  // The journal lists the newest entry first. Once it is reversed, the opening entry leads and is
  // cut off, which relies on accounting having been enabled before.
  return items
    .toReversed()
    .slice(1)
    .map(({ description, lines }) => `${description}: ${lines.map(lineOf).join(', ')}`)
}

test('what is handed over in an outage is sold for the cash that was taken, whatever the customers do meanwhile', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { shiftId, ids, ...before } = await openInOutage(platform)
  expect(await before.open()).toMatchObject(ids.map(() => ({ payment: 'taken in cash', total: 38 })))
  // The cash counts in the shift while the platform is still out of reach: 4 times 38 is 152.
  expect(await before.request('shifts:get', shiftId)).toMatchObject({ cashSales: 152, salesCount: 4 })
  // The first till has to stop its jobs before a second one opens the same database, or both would
  // work on the same hand-overs.
  await before.jobs.stop()

  const { db, userDataFolder } = before
  // Only the database and the user data folder are carried over, so the hand-overs have to survive
  // a restart in the middle of the outage.
  const cafe = await openTestCafe(platform, { db, userDataFolder })
  await endOutage(platform, cafe)
  // Each sale is for the 38 that was asked, not for the changed total, and belongs to the shift in
  // which the cash was taken.
  expect(soldIn(cafe)).toEqual(ids.map(() => ['completed', 3800, shiftId]))
  // The arrays must match in length too, so each order has exactly one invoice.
  expect(platform.orders.map(({ invoices }) => invoices)).toMatchObject(
    ids.map(() => [{ totalCents: 3800, paymentMethods: ['cash'] }]),
  )
  // Sorting by order number restores the order in which they were placed, which is that of NEWS.
  const listed = (await cafe.open()).toSorted(
    (a, b) => Number(a.destination?.orderNumber) - Number(b.destination?.orderNumber),
  )
  // What is to be settled is measured against the 38 in cash. A cancelled order and one paid
  // online both give -38, tea alone gives 20 - 38 = -18, and the added juice gives 48 - 38 = 10.
  expect(listed).toMatchObject(
    NEWS.map(({ amountCents }) => ({ payment: 'paid', total: 38, unsettled: { amountCents } })),
  )
  expect((await cafe.request('online-orders:status')).failures).toHaveLength(4)
  expect(await cafe.request('shifts:get', shiftId)).toMatchObject({ cashSales: 152, salesCount: 4 })
  const counted = await cafe.request('shifts:end', { shiftId, actualCash: 252 })
  expect(counted).toMatchObject({ expectedCash: 252, difference: 0 })
})

test('a shift that is counted in the outage expects the cash, and the books have it once', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { shiftId, ids, ...cafe } = await openInOutage(platform)
  const counted = await cafe.request('shifts:end', { shiftId, actualCash: 252 })
  expect(counted).toMatchObject({ expectedCash: 252, difference: 0, salesCount: 4 })
  const next = await startShift(cafe, 252)
  await endOutage(platform, cafe)
  // The sales are made while the next shift is open, yet they go to the one that took the cash.
  expect(soldIn(cafe)).toEqual(ids.map(() => ['completed', 3800, shiftId]))
  // Sales that arrive late must leave the figures of a counted shift exactly as they were.
  expect(await cafe.request('shifts:get', shiftId)).toEqual(counted)
  // what this one is over has nothing to do with the sales that came late
  await cafe.request('shifts:end', { shiftId: next, actualCash: 257 })
  const books = await booksOf(cafe)
  // A credit would read "Cash on hand -3800" and so doesn't match: the four hits are cash coming
  // in, once for each order.
  expect(books.filter(entry => entry.includes('Cash on hand 3800'))).toHaveLength(4)
  expect(books.filter(entry => !entry.startsWith('Sale'))).toEqual([
    'Shift cash difference: Cash on hand 500, Cash over -500',
  ])
})

const PAID_ONLINE = NEWS.slice(1, 2)

// The shift starts with 100 and each order adds 38 that never came in. Counted with 100, one order
// leaves the drawer 38 short, unless an expense of 38 accounts for it. Counted with 62, it lacks
// 138 - 62 = 76, of which the expense explains 38 and the other 38 is booked as short. Empty
// counts mean that the shift is still open when staff answer.
test.each([
  [
    'before the drawer is counted',
    { counts: [], expense: 0, orders: 1 },
    ['Cash not taken: Card settlements clearing 3800, Cash on hand -3800'],
  ],
  [
    'after an expense from the safe seemed to be what the drawer was short',
    { counts: [100], expense: 38, orders: 1 },
    [
      'Cash expense: General expenses 3800, Cash on hand -3800',
      'Cash not taken: Card settlements clearing 3800, Cash on hand -3800',
    ],
  ],
  [
    'after the drawer was counted short',
    { counts: [100], expense: 0, orders: 1 },
    [
      'Shift cash difference: Cash short 3800, Cash on hand -3800',
      'Cash not taken: Card settlements clearing 3800, Cash short -3800',
    ],
  ],
  [
    'of all that the drawer lacked',
    { counts: [100], expense: 0, orders: 2 },
    [
      'Shift cash difference: Cash short 7600, Cash on hand -7600',
      'Cash not taken: Card settlements clearing 3800, Cash short -3800',
      'Cash not taken: Card settlements clearing 3800, Cash short -3800',
    ],
  ],
  [
    'and an expense from the drawer is the rest of what that lacked',
    { counts: [62], expense: 38, orders: 1 },
    [
      'Cash expense: General expenses 3800, Cash on hand -3800',
      'Shift cash difference: Cash short 3800, Cash on hand -3800',
      'Cash not taken: Card settlements clearing 3800, Cash short -3800',
    ],
  ],
])(
  'an order that was paid online and not in cash counts so, if staff say it %s',
  async (_, { counts, expense: amount, orders }, entries) => {
    await using platform = await startTestPlatform({ durable: true })
    const news = Array.from({ length: orders }, () => ({ news: PAID }))
    const { shiftId, ...cafe } = await openInOutage(platform, news)
    const { id: sessionId } = await cafe.request('cash:open', { openingBalance: 0 })
    if (amount > 0) await cafe.request('cash:transact', { sessionId, kind: 'expense', amount })
    for (const actualCash of counts) await cafe.request('shifts:end', { shiftId, actualCash })
    await endOutage(platform, cafe)
    // The difference has to be in the journal before staff answer, so that the answer is booked as
    // a correction of its own.
    await booksOf(cafe)
    for (const { saleId, unsettled } of await cafe.open()) {
      expect(unsettled).toMatchObject({ paidAgainCents: 3800, mayLackCash: true })
      // Answering twice must not book twice: the expected entries have one "Cash not taken" for
      // each order.
      for (let i = 0; i < 2; i++) await cafe.request('online-orders:no-cash-taken', unsettled?.id)
      const sale = await cafe.request('sales:get', saleId)
      expect(sale.payments).toMatchObject([{ method: 'card', amount: 38 }])
    }
    expect(await cafe.open()).toEqual([])
    // An open shift drops the cash, so its figure is 0. A counted one keeps the 38 of each order
    // as it was counted.
    expect(await cafe.request('shifts:get', shiftId)).toMatchObject({
      cashSales: counts.length * orders * 38,
    })
    expect((await booksOf(cafe)).filter(entry => !entry.startsWith('Sale'))).toEqual(entries)
  },
)

test.each([
  ['added', [TEA, CAKE, JUICE], 48, 1000],
  ['dropped', [TEA], 20, -1800],
])(
  'a dish that was %s and settled online changes no money, if no cash was taken',
  async (_, items, total, cents) => {
    await using platform = await startTestPlatform({ durable: true })
    const { shiftId, ...cafe } = await openInOutage(platform, [
      { news: { ...PAID, items, total_amount: total } },
    ])
    await endOutage(platform, cafe)
    const unsettled = async () => (await cafe.open())[0]?.unsettled
    // Both cases start at -38: with juice 10 more is due but 48 was paid online, 10 - 48, and with
    // tea alone it is -18 - 20.
    expect(await unsettled()).toMatchObject({ amountCents: -3800 })
    await cafe.request('online-orders:no-cash-taken', (await unsettled())?.id)
    // Without the cash, the online payment covers the changed order in full. The changed dish
    // stays listed until staff settle it, though no money is due.
    expect(await unsettled()).toMatchObject({ items: [{ amountCents: cents }], amountCents: 0 })
    await cafe.request('online-orders:settle', (await unsettled())?.id)
    expect(await unsettled()).toBeUndefined()
  },
)

test('an order that was paid elsewhere brings neither cash nor a sale, and a drawer that lacked it wasn’t short', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { shiftId, ...cafe } = await openInOutage(platform, [{ news: { notes: 'Hi' } }])
  const [order] = await cafe.open()
  // The drawer is counted 38 below what the till expects, before staff say that the order was paid
  // elsewhere. The journal still ends up empty.
  await cafe.request('shifts:end', { shiftId, actualCash: 100 })
  await cafe.request('online-orders:paid-elsewhere', order?.id)
  await endOutage(platform, cafe)
  expect([soldIn(cafe), await cafe.open(), await booksOf(cafe)]).toEqual([[], [], []])
})

test('if another till has got the order, its cash is to be settled, and expected until then', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { shiftId, ids, ...cafe } = await openInOutage(platform, PAID_ONLINE)
  // The other device claims the order while this till is cut off, so this one learns of it only
  // after the outage.
  platform.claim(ids[0] ?? '', platform.newDevice())
  await endOutage(platform, cafe)
  const [order] = await cafe.open()
  expect(order?.unsettled).toMatchObject({ cashOfOtherDeviceCents: 3800, amountCents: -3800 })
  const cash = async () => (await cafe.request('shifts:get', shiftId)).cashSales
  expect(await cash()).toBe(38)
  await cafe.request('online-orders:settle', order?.unsettled?.id)
  // Settling takes the 38 out of the shift, and no sale is made here.
  expect([await cash(), soldIn(cafe), await cafe.open()]).toEqual([0, [], []])
})

// With 138 the drawer matches what was expected and nothing is booked. With 100 a shortage of 38
// is booked first, and settling reverses it, so both accounts return to zero.
test.each([
  [138, []],
  [
    100,
    [
      'Shift cash difference: Cash short 3800, Cash on hand -3800',
      'Cash not taken: Cash short -3800, Cash on hand 3800',
    ],
  ],
])(
  'a drawer was not short for the cash of an order that another till has: counted with %i',
  async (actualCash, entries) => {
    await using platform = await startTestPlatform({ durable: true })
    const { shiftId, ids, ...cafe } = await openInOutage(platform, PAID_ONLINE)
    platform.claim(ids[0] ?? '', platform.newDevice())
    await cafe.request('shifts:end', { shiftId, actualCash })
    await booksOf(cafe)
    await endOutage(platform, cafe)
    const [order] = await cafe.open()
    await cafe.request('online-orders:settle', order?.unsettled?.id)
    expect(await booksOf(cafe)).toEqual(entries)
  },
)

test('cash of which nobody can tell the shift explains what a drawer is over, also before its sale', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const staff = { owner: 'administrator', huda: 'cashier', sami: 'cashier' } as const
  using shop = await openTestDelivery(platform, { staff })
  await shop.signIn('owner')
  await shop.request('accounting:enable', { openingCash: 10, openingBank: 0 })
  const shifts: string[] = []
  for (const name of ['huda', 'sami']) {
    await shop.signIn(name)
    shifts.push(await startShift(shop))
  }
  await shop.signIn('owner')
  const id = platform.place()
  await shop.poll()
  await finishInKitchen(shop, id)
  // Two shifts are open, so the cash can't be pinned on either. This drawer is counted with the
  // 11.50 in it, which must not be booked as cash over on top of the sale.
  await shop.request('shifts:end', { shiftId: shifts[0], actualCash: 11.5 })
  await shop.poll()
  await shop.request('shifts:end', { shiftId: shifts[1], actualCash: 0 })
  expect(await booksOf(shop)).toEqual([expect.stringMatching(/^Sale INV-000001: Cash on hand 1150,/)])
})

test('what was handed over for cash is also sold if the platform has no durable delivery any more', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { shiftId, ids, ...cafe } = await openInOutage(platform)
  platform.behave()
  await cafe.changeMode()
  for (let i = 0; i < 2; i++) await cafe.sync()
  expect(soldIn(cafe)).toEqual(ids.map(() => ['completed', 3800, shiftId]))
  // Both sides are sorted as text, which isn't the order of the numbers but is the same order for
  // both.
  expect((await cafe.open()).map(({ unsettled }) => unsettled?.amountCents).sort()).toEqual(
    NEWS.map(({ amountCents }) => amountCents).sort(),
  )
})

test('so is one that last changed too long ago to be polled', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const shiftId = await startShift(cafe)
  // The old update time keeps the order out of the polls that follow the change of mode, so its
  // sale has to come from the hand-over alone.
  platform.place({ items: [TEA], updated_at: '2026-12-01 08:00:00' })
  await cafe.sync()
  platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
  await cafe.move((await cafe.open())[0]?.id ?? '', ...SERVED)
  await cafe.sync()
  platform.behave()
  await cafe.changeMode()
  await cafe.sync()
  expect(soldIn(cafe)).toEqual([['completed', 2000, shiftId]])
})

test('an order that a register has open is taken in cash once that lets go of it, also in an outage', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const shiftId = await startShift(cafe)
  const id = platform.place({ items: [TEA] })
  await cafe.sync()
  const orderId = (await cafe.open())[0]?.id ?? ''
  const { saleId } = await cafe.request('online-orders:checkout', orderId)
  const register = randomUUID()
  await cafe.request('sales:hold-ticket', { register, saleId })
  platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
  await cafe.move(orderId, ...SERVED)
  await cafe.sync()
  // While the register holds the ticket, the order stays due even though it was served, as it
  // could still be paid there.
  expect(await cafe.open()).toMatchObject([{ payment: 'due' }])
  await cafe.request('sales:hold-ticket', { register, saleId: null })
  // The platform is still unreachable, but the pass takes the cash all the same, now that the
  // ticket is free.
  await cafe.sync()
  expect(await cafe.open()).toMatchObject([{ payment: 'taken in cash' }])
  expect(await cafe.request('shifts:get', shiftId)).toMatchObject({ cashSales: 20 })
  // The change to cake comes after the cash was taken, so the sale stays at the 20 that was asked
  // for the tea.
  platform.change(id, { items: [CAKE] })
  await endOutage(platform, cafe)
  expect(soldIn(cafe)).toEqual([['completed', 2000, shiftId]])
})

test('a shop that is restored from before the sale sells nothing again', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openInOutage(platform, PAID_ONLINE)
  const backup = join(temporaryFolder(), 'backup.db')
  // The copy is made after the hand-over and before the sale, so in the backup the order still
  // waits to be sold.
  await cafe.db.copyTo(backup)
  await endOutage(platform, cafe)
  await cafe.jobs.stop()
  const db = openDatabase(backup)
  onTestFinished(() => db.close())
  const restored = await openTestCafe(platform, { db, userDataFolder: cafe.userDataFolder })
  await endOutage(platform, restored)
  // The restored till has no sale, and the platform still has the one invoice from before.
  expect([soldIn(restored), platform.order(cafe.ids[0] ?? '').invoices.length]).toEqual([[], 1])
  expect(await restored.open()).toMatchObject([{ payment: 'paid', unsettled: { paidAgainCents: 3800 } }])
  await restored.jobs.stop()
})
