/*
 * Tests what a shift's count posts as cash over or short when other cash moved meanwhile, into or
 * out of a drawer or the safe. The books know such a movement but not where the cash went, so a
 * count is judged by whether the movements can explain it. One test checks the sums of a single
 * shift, a table runs short stories, one repeats a migration, and a random walk looks for
 * sequences nobody listed. The last three share openTills, whose take plays a step and whose
 * differences reads the result from the journal.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { entriesOf } from '../test-books.ts'

type Cashier = 'huda' | 'omar' | 'sami'

/** An owner who works without a shift, and three cashiers; Noor owes 100,000.00. */
async function openShop() {
  const staff = { owner: 'administrator', huda: 'cashier', omar: 'cashier', sami: 'cashier' } as const
  const shop = await openTestShop({ staff })
  await shop.signIn('owner')
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  const { id: noor } = await shop.request('customers:create', { name: 'Noor' })
  // The debt is far larger than any test pays off: 250 steps of at most 20.00 come to 5,000.00.
  await sell(shop, [{ productId: tea, unitPrice: 100_000 }], onAccount(noor, 100_000))
  // Each cashier has a browser of their own, so all three can be signed in and have shifts open
  // next to the owner.
  const cashier = async (name: string) => {
    const browser = shop.openBrowser()
    await browser.signIn(name)
    return browser
  }
  return {
    ...shop,
    tea,
    cashiers: { huda: await cashier('huda'), omar: await cashier('omar'), sami: await cashier('sami') },
    // The owner takes the payment without a shift, so it is open whether the cash lies in a drawer
    // or in the safe.
    payDebt: (amount: number) =>
      shop.request('customers:record-payment', { customerId: noor, method: 'cash', amount }),
  }
}

test('what the books have already is not over when the drawer is counted', async () => {
  const shop = await openShop()
  const { request, db, tea } = shop
  const { huda } = shop.cashiers
  // The drawer starts with 100.00. The debt of 30.00 is paid before accounting is enabled and the
  // rest after it, so the count covers cash from both sides of that moment.
  const shiftId = await startShift(huda, 100)
  await shop.payDebt(30)
  // the 30.00 are in the opening cash
  await request('accounting:enable', { openingCash: 130, openingBank: 0 })
  const sale = await sell(huda, [{ productId: tea, quantity: 2 }], {
    payments: [{ method: 'cash', amount: 50 }],
  })
  await writeDebitNote(shop, sale, { [tea]: 2 })
  await shop.payDebt(70)
  await sell(shop, [{ productId: tea }], { payments: [{ method: 'cash', amount: 20 }] })
  // 100 + 30 + 23 + 2 + 70 + 11.50, and 1.25 too much
  await request('shifts:end', { shiftId, actualCash: 237.75 })
  await request('accounting:reconcile')
  // The parts add up to 236.50 and 237.75 was counted, which leaves 1.25, or 125 cents. The other
  // cash is already in the books and must not be posted again.
  expect(entriesOf(db).at(-1)).toBe('Shift cash difference: cash 125, cash_over -125')

  // the next count starts with what is there
  await request('shifts:end', { shiftId: await startShift(huda, 237.75), actualCash: 237.75 })
  // Start and count are equal, so there is no difference, and a count without one makes no entry.
  expect(await request('accounting:reconcile')).toEqual({ posted: 0, failed: 0 })
})

/** The owner moves cash; or a cashier starts a shift, or counts so much over or short. */
type Step =
  | { debt: number }
  | { refund: number }
  | { supplier: number }
  | { drawer: 'deposit' | 'withdrawal' | 'expense'; amount: number }
  | { start: Cashier }
  | { count: Cashier; over: number }

async function openTills() {
  const shop = await openShop()
  const { request, db, tea, cashiers } = shop
  await request('accounting:enable', { openingCash: 5000, openingBank: 0 })
  // 1000 pieces at 1.00 each, so that a refund of 20 pieces is also a refund of 20.00, and there
  // is enough to return for all steps.
  const sale = await sell(shop, [{ productId: tea, quantity: 1000, unitPrice: 1 }])
  const supplierId = await createSupplier(shop)
  await buy(shop, supplierId, [{ productId: tea, unitPrice: 5000 }])
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  const shiftIds = new Map<Cashier, string>()
  // The key that a step has decides what is done. A shift starts with 500.00 and over is relative
  // to that: over -355 sends a count of 145.00. A start has to come before its count, which looks
  // up the shift it left in shiftIds.
  async function take(step: Step) {
    if ('debt' in step) await shop.payDebt(step.debt)
    else if ('refund' in step) await returnGoods(shop, sale, { [tea]: step.refund })
    else if ('supplier' in step)
      await request('suppliers:record-payment', { supplierId, method: 'cash', amount: step.supplier })
    else if ('drawer' in step)
      await request('cash:transact', { sessionId, kind: step.drawer, amount: step.amount })
    else if ('start' in step) shiftIds.set(step.start, await startShift(cashiers[step.start], 500))
    else await request('shifts:end', { shiftId: shiftIds.get(step.count), actualCash: 500 + step.over })
  }
  /** What the counts have left in the books: riyals over, or short if negative. */
  async function differences() {
    // Counts may still wait for their entry, so they are posted before the journal is read.
    await request('accounting:reconcile')
    // Takes the amount of the cash account: 'cash 125, cash_over -125' gives 125, then 1.25.
    // cash_over does not match, because a space has to follow the word cash. Other entries give
    // undefined and are dropped.
    const cash = entriesOf(db).map(entry => entry.match(/^Shift cash difference:.*\bcash (-?\d+)/)?.[1])
    return cash.filter(cents => cents !== undefined).map(cents => Number(cents) / 100)
  }
  return { ...shop, take, differences }
}

// Each row has a name, the steps, and the differences expected in the books, in riyals and in
// order. With 200, 50 and 100 paid from the drawer, 350 is explained, so a count of 355 short
// leaves -5. Two tills that are 100 and 250 over share one debt of 300, which leaves 50. Twelve
// debts of 10 and a count of 115 over leave -5, but with a thirteenth a count of 125 over leaves
// nothing: the debts are no longer matched one by one.
test.each<[string, Step[], number[]]>([
  ['a debt in the safe', [{ start: 'huda' }, { debt: 200 }, { count: 'huda', over: 0 }], []],
  ['a debt in the safe, and 5 lost', [{ start: 'huda' }, { debt: 200 }, { count: 'huda', over: -5 }], [-5]],
  ['a refund from the safe', [{ start: 'huda' }, { refund: 20 }, { count: 'huda', over: 0 }], []],
  [
    'a refund from the drawer, and 5 lost',
    [{ start: 'huda' }, { refund: 20 }, { count: 'huda', over: -25 }],
    [-5],
  ],
  [
    'a supplier, an expense and the owner paid from the drawer, and 5 lost',
    [
      { start: 'huda' },
      { supplier: 200 },
      { drawer: 'expense', amount: 50 },
      { drawer: 'withdrawal', amount: 100 },
      { count: 'huda', over: -355 },
    ],
    [-5],
  ],
  [
    'a supplier paid from the safe, and 5 lost',
    [{ start: 'huda' }, { supplier: 200 }, { count: 'huda', over: -5 }],
    [-5],
  ],
  [
    'a supplier paid from the drawer with the cash of a debt',
    [{ start: 'huda' }, { debt: 400 }, { supplier: 500 }, { count: 'huda', over: -100 }],
    [],
  ],
  [
    'change from the safe, and 5 too much',
    [{ start: 'huda' }, { drawer: 'deposit', amount: 200 }, { count: 'huda', over: 205 }],
    [5],
  ],
  [
    'a debt at the second till, while the first is counted',
    [
      { start: 'huda' },
      { start: 'omar' },
      { debt: 300 },
      { count: 'huda', over: 0 },
      { count: 'omar', over: 300 },
    ],
    [],
  ],
  [
    'debts at both tills, and 50 too much in the one that was opened first and is counted last',
    [
      { start: 'huda' },
      { start: 'omar' },
      { debt: 300 },
      { count: 'omar', over: 100 },
      { count: 'huda', over: 250 },
    ],
    [50],
  ],
  [
    'a debt at each till, the first before the second till was opened',
    [
      { start: 'huda' },
      { debt: 300 },
      { start: 'omar' },
      { debt: 300 },
      { count: 'huda', over: 300 },
      { count: 'omar', over: 300 },
    ],
    [],
  ],
  [
    'a debt at one till, and a refund at the other',
    [
      { start: 'huda' },
      { start: 'omar' },
      { debt: 300 },
      { refund: 20 },
      { count: 'huda', over: -20 },
      { count: 'omar', over: 300 },
    ],
    [],
  ],
  [
    'debts before and after the shift',
    [{ debt: 300 }, { start: 'huda' }, { count: 'huda', over: 300 }, { debt: 300 }],
    [300],
  ],
  [
    'a debt in the drawer and 20 lost, which the next count finds',
    [
      { start: 'huda' },
      { debt: 200 },
      { count: 'huda', over: 180 },
      { start: 'omar' },
      { count: 'omar', over: 20 },
    ],
    [-20, 20],
  ],
  [
    'a debt in the drawer and 20 lost, in a shift during which a second till was open',
    [
      { start: 'huda' },
      { start: 'omar' },
      { count: 'omar', over: 0 },
      { debt: 200 },
      { count: 'huda', over: 180 },
    ],
    [],
  ],
  [
    'a dozen debts, and 5 lost',
    [{ start: 'huda' }, ...Array<Step>(12).fill({ debt: 10 }), { count: 'huda', over: 115 }],
    [-5],
  ],
  [
    'more debts than are told apart, and 5 lost',
    [{ start: 'huda' }, ...Array<Step>(13).fill({ debt: 10 }), { count: 'huda', over: 125 }],
    [],
  ],
])('%s', async (_case, steps, expected) => {
  using clock = testClock()
  const { take, differences } = await openTills()
  for (const step of steps) {
    // The clock moves on before each step, so no two steps share a time and it is clear which cash
    // moved during which shift.
    await clock.advance(1000)
    await take(step)
  }
  expect(await differences()).toEqual(expected)
})

// The steps are those of the table's case with a debt at the second till, which leaves no
// difference. Here CountedCash is rebuilt by its migration between the two counts, so what the
// first count had stored there is gone.
test('an open drawer makes up for what the books say of one that was counted before the update', async () => {
  using clock = testClock()
  const { db, take, differences } = await openTills()
  const before: Step[] = [{ start: 'huda' }, { start: 'omar' }, { debt: 300 }, { count: 'huda', over: 0 }]
  for (const step of before) {
    await clock.advance(1000)
    await take(step)
  }
  db.execute('DROP TABLE "CountedCash"')
  db.execute(readFileSync(join(MIGRATIONS, '20261228215000_counted_cash', 'migration.sql'), 'utf8'))
  await take({ count: 'omar', over: 300 })
  // The first count is now 300 short, as if the debt had gone into its drawer, and the second is
  // 300 over. Together they come to nothing.
  expect(await differences()).toEqual([-300, 300])
})

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

// Plays 250 random steps and keeps its own record of where the cash went. Since each till is
// counted exactly by that record, any entry for a difference is wrong. The seed is in the name so
// that a failed walk can be repeated.
test(`no till that is counted right is over or short, wherever other cash went (seed ${seed})`, async () => {
  using clock = testClock()
  const random = randomNumbers(seed)
  const { take, differences } = await openTills()
  // Holds, for each open till, how far its cash is above or below the starting 500.00. A till
  // without an entry has no shift.
  const drawers = new Map<Cashier, number>()
  for (let step = 0; step < 250; step++) {
    await clock.advance(1000)
    const cashier = pick(random, ['huda', 'omar', 'sami'] as const)
    // undefined means closed, 0 means open with nothing moved, so the two are told apart by
    // comparing with undefined.
    const over = drawers.get(cashier)
    // into the cashier's drawer, or into the safe
    const move = (riyals: number) => over !== undefined && random(3) && drawers.set(cashier, over + riyals)
    const amount = 1 + random(20)
    if (random(2)) {
      // The debt is booked in either case; move then decides whether it also reaches the drawer of
      // the chosen cashier. If not, it went into the safe and no count may show it.
      await take({ debt: amount })
      move(amount)
    } else if (random(3) === 0) {
      // One piece is returned at a time, which takes 1.00 out of the drawer or the safe.
      await take({ refund: 1 })
      move(-1)
    } else if (over === undefined) {
      await take({ start: cashier })
      drawers.set(cashier, 0)
    } else {
      // Counted with exactly what the record says. The entry is then removed, so the next step of
      // this kind for the cashier starts a new shift from 0.
      await take({ count: cashier, over })
      drawers.delete(cashier)
    }
  }
  // Tills still open at the end have no count and so cannot add a difference.
  expect(await differences()).toEqual([])
})
