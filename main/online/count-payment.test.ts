/*
 * Plays a café against a simulated platform whose customers pay by methods that the café doesn't
 * know, and checks that such orders wait for a person and are then sold, or left alone, as that
 * person said. The tests share a wrapped café that places orders, lists those that wait, sends an
 * answer and reads the payments of a sale. News from the platform and the sale that follows an
 * answer come with a sync, so placing through the café and answering both end with one. Whatever a
 * test changes on the platform itself needs its own sync before it shows.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from './test-cafe.ts'

/**
 * The café shows this method as "apple pay", and that is the text an answer has to repeat.
 */
const APPLE_PAY = { payment_status: 'paid', payment_method: 'apple_pay' }
const SERVED = ['preparing', 'ready', 'completed'] as const

/**
 * Gives the café together with its open shift, so that a test can compare the cash of the shift
 * with the sales.
 */
async function openAskingCafe(platform: TestPlatform) {
  const cafe = await openTestCafe(platform)
  const shiftId = await startShift(cafe)
  const { request, open, sync, db } = cafe
  return {
    ...cafe,
    shiftId,
    // Returns the platform's id, by which sales are found; answers go by order number instead.
    async place(fields: Readonly<Record<string, unknown>>): Promise<string> {
      const id = platform.place(fields)
      await sync()
      return id
    },
    /** The numbers of the orders that wait for an answer. */
    asked: async () =>
      (await open())
        .filter(({ paidBy }) => paidBy !== undefined)
        .map(order => order.destination?.orderNumber),
    // With no open order of that number, the id "gone" is sent, so that a late answer meets the
    // refusal of the request rather than an error of this helper.
    async answer(number: number, countsAs: 'card' | 'cash' | 'by hand', paidBy = 'apple pay'): Promise<void> {
      const order = (await open()).find(({ destination }) => destination?.orderNumber === number)
      await request('online-orders:count-payment', { orderId: order?.id ?? 'gone', paidBy, countsAs })
      await sync()
    },
    // Undefined when the order has no sale, which differs from a sale without payments. Amounts
    // are in whole currency: 1150 cents read as 11.5.
    async paymentsOf(onlineOrderId: string) {
      const sale = db.select().from(sales).where(eq(sales.platformOrderId, onlineOrderId)).get()
      return (
        sale && (await request('sales:get', sale.id)).payments.map(({ method, amount }) => [method, amount])
      )
    },
  }
}

test('orders that were paid by an unknown method wait for a person, and its next ones are sold by themselves', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { place, sync, open, move, asked, answer, paymentsOf, request } = await openAskingCafe(platform)
  // Placed on the platform directly, so that the 25 arrive in bulk during the five syncs below.
  const ids = Array.from({ length: 25 }, () => platform.place(APPLE_PAY))
  for (let i = 0; i < 5; i++) await sync()
  // Even orders that the kitchen has finished go on waiting for their answer.
  for (const { id } of await open()) await move(id, ...SERVED)
  expect(await asked()).toHaveLength(25)
  expect((await open())[0]).toMatchObject({ payment: 'paid', paidBy: 'apple pay', total: 11.5 })
  const { failures = [] } = await request('online-orders:status')
  // Newest first and at most 20: of the orders 1 to 25, the numbers 25 down to 6.
  expect(failures.map(({ orderNumber }) => orderNumber)).toEqual(ids.map((_, i) => 25 - i).slice(0, 20))

  await answer(1, 'card')
  expect(await paymentsOf(ids[0] ?? '')).toEqual([['card', 11.5]])
  // Case, underscores and spare blanks make no new method: both spellings follow the answer given
  // for order 1.
  for (const payment_method of ['Apple Pay', ' APPLE  PAY'])
    expect(await paymentsOf(await place({ ...APPLE_PAY, payment_method }))).toEqual([['card', 11.5]])
  // staff may have sold the others by hand: news of them is no answer
  platform.change(ids[1] ?? '', { notes: 'Thanks' })
  await sync()
  // 25 less the answered one. The two placed later were sold without asking, and the changed order
  // 2 still waits.
  expect(await asked()).toHaveLength(24)
})

// The columns are the answer, the method, the payments of the sale and the cash in the shift. "By
// hand" makes no sale here, hence no payments at all.
test.each([
  ['cash', 'cod', [['cash', 11.5]], 11.5],
  ['card', '', [['card', 11.5]], 0],
  ['by hand', 'online', undefined, 0],
] as const)('an order that counts as %s', async (countsAs, payment_method, payments, cashSales) => {
  await using platform = await startTestPlatform({ durable: true })
  const { place, asked, answer, paymentsOf, request, shiftId } = await openAskingCafe(platform)
  const id = await place({ payment_status: 'paid', payment_method })
  await answer(1, countsAs, payment_method)
  // The same answer again is accepted without effect. A second sale would show as 23 in cash
  // instead of 11.5.
  await answer(1, countsAs, payment_method) // the first answer was lost
  expect([await asked(), await paymentsOf(id)]).toEqual([[], payments])
  expect(await request('shifts:get', shiftId)).toMatchObject({ cashSales })
  // only "card" says something about the next order
  await place({ payment_status: 'paid', payment_method })
  // After "cash" or "by hand" the method is still unknown, so order 2 asks as well.
  expect(await asked()).toEqual(countsAs === 'card' ? [] : [2])
  // An order that waits for an answer also counts as a failure in the status, so that it is seen
  // there.
  expect((await request('online-orders:status')).failures).toHaveLength(countsAs === 'card' ? 0 : 1)
})

test('"cash" is said of one order alone, and the next one is asked about again', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { place, asked, answer, paymentsOf, request, shiftId } = await openAskingCafe(platform)
  // Both wait at the same time, so the answer to the first could wrongly settle the second.
  const ids = [await place(APPLE_PAY), await place(APPLE_PAY)]
  await answer(1, 'cash')
  ids.push(await place(APPLE_PAY))
  expect(await asked()).toEqual([2, 3])
  // From here on the method is known as a card, so order 4 is sold unasked. Order 3 was waiting
  // before and still needs an answer of its own.
  await answer(2, 'card')
  ids.push(await place(APPLE_PAY))
  // This takes back what was learnt from order 2: order 5 has to ask again.
  await answer(3, 'cash')
  await place(APPLE_PAY)
  expect(await asked()).toEqual([5])
  const methods = (await Promise.all(ids.map(paymentsOf))).map(payments => payments?.[0]?.[0])
  expect(methods).toEqual(['cash', 'card', 'cash', 'card'])
  // Two cash sales of 11.5, for the orders 1 and 3.
  expect(await request('shifts:get', shiftId)).toMatchObject({ cashSales: 23 })
})

test.each([{ changesMode: false }, { changesMode: true }])(
  'an order is sold as was said of it, whatever comes before its sale: %o',
  async ({ changesMode }) => {
    await using platform = await startTestPlatform({ durable: true })
    const { place, answer, paymentsOf, jobs, db, userDataFolder } = await openAskingCafe(platform)
    const [inCash, byCard] = [await place(APPLE_PAY), await place(APPLE_PAY)]
    // No request gets through from here on, so the answers are stored while their sales can't be
    // made yet.
    platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
    // Card comes first and cash last, so that the latest word on the method is wrong for order 2.
    // It can only be sold right if each order keeps its own answer.
    await answer(2, 'card')
    await answer(1, 'cash')
    // The jobs of the first café must end before a second one opens on the same database.
    await jobs.stop()
    platform.behave()
    // The answer says how the money counts, not how much it is: the sale takes the new total of
    // 15, in cash.
    platform.change(inCash, { total_amount: 15 })
    platform.change(byCard, { notes: 'Thanks' })
    const restarted = await openTestCafe(platform, { db, userDataFolder })
    if (changesMode) await restarted.changeMode()
    for (const _ of [1, 2]) await restarted.sync()
    expect([await paymentsOf(inCash), await paymentsOf(byCard)]).toEqual([[['cash', 15]], [['card', 11.5]]])
  },
)

test('a method that counted as cash for an earlier version is asked about again', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { db, place, asked, paymentsOf } = await openAskingCafe(platform)
  // Takes the table back to its shape before the migration and stores one method of each kind. The
  // rows have to be there before the migration runs, as their treatment is what is tested.
  db.execute(`
    ALTER TABLE "OnlineOrderInbox" DROP COLUMN "countsAs";
    INSERT INTO "OnlinePaymentMethod" ("id", "method", "countsAs")
    VALUES ('1', 'applepay', 'cash'), ('2', 'wallet', 'card');
  `)
  db.execute(readFileSync(join(MIGRATIONS, '20261229050000_answers_of_orders', 'migration.sql'), 'utf8'))
  const byWallet = await place({ ...APPLE_PAY, payment_method: 'wallet' })
  await place(APPLE_PAY)
  // The wallet's "card" still holds, so order 1 is sold; the stored "cash" no longer does, so
  // order 2 asks.
  expect([await asked(), await paymentsOf(byWallet)]).toEqual([[2], [['card', 11.5]]])
})

test('an answer that comes too late changes nothing', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { place, asked, answer, sync, paymentsOf } = await openAskingCafe(platform)
  const [cancelled, sold] = [await place(APPLE_PAY), await place(APPLE_PAY)]
  // Cancelled while its question is open: the question goes away with the order.
  platform.change(cancelled, { status: 'cancelled' })
  await sync()
  expect(await asked()).toEqual([2])
  const refused = 'This payment has been dealt with'
  await expect(answer(1, 'cash')).rejects.toThrow(refused)
  // The answer names another method than the one asked about, so it was given to a question that
  // order 2 doesn't put.
  await expect(answer(2, 'cash', 'wallet')).rejects.toThrow(refused)
  await answer(2, 'card')
  // Only an answer that differs is refused now; "card" once more would pass as a repetition.
  await expect(answer(2, 'cash')).rejects.toThrow(refused)
  await expect(answer(2, 'by hand')).rejects.toThrow(refused)
  expect([await paymentsOf(cancelled), await paymentsOf(sold)]).toEqual([undefined, [['card', 11.5]]])
})

test('an order with an open ticket, or whose platform has lost durable delivery, is sold as was said', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { place, request, open, sync, answer, asked, paymentsOf, changeMode } = await openAskingCafe(platform)
  // The first order is unpaid and can get a ticket; the second waits for an answer from the start.
  const [opened, delivered] = [await place({}), await place(APPLE_PAY)]
  const { saleId } = await request('online-orders:checkout', (await open())[0]?.id ?? '')
  // The customer pays online while the ticket is open at the register.
  platform.change(opened, { payment_status: 'paid', payment_method: 'wallet' })
  await sync()
  expect(await asked()).toEqual([1, 2])
  await answer(1, 'card', 'wallet')
  // The answer completes the open ticket itself instead of making a second sale beside it.
  expect(await request('sales:get', saleId)).toMatchObject({ status: 'completed' })
  // Order 2 came by durable delivery, and its question must outlive the change to polling.
  await changeMode()
  await sync()
  expect(await asked()).toEqual([2])
  await answer(2, 'cash')
  expect(await paymentsOf(delivered)).toEqual([['cash', 11.5]])
})
