/*
 * Checks the VAT return against entries that do and don't belong in it. Each test opens the same
 * small books through `openTaxedBooks`, posts further entries in February and compares the return
 * of that month. Entries that only settle VAT must leave it alone, while corrections and imports
 * must change it. The last test rebuilds the settlement flags by running a migration again and
 * expects the same entries to carry them.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { openEmptyBooks } from '../entries/test-entries.ts'
import { journalEntries } from '../tables.ts'

const FEBRUARY = { from: '2027-02-01', to: '2027-02-28' }

/** A shop that sold for 1000.00 and bought for 400.00 in January, and for 200.00 and 0.00 in February. */
async function openTaxedBooks() {
  const shop = await openEmptyBooks()
  const { request, post } = shop
  // Debits are positive and credits negative, in whole currency units, and an entry sums to 0:
  // 1150 - 1000 - 150. The reports answer in cents, so this VAT of 150 is 15000 there.
  await post('2027-01-10', { 1110: 1150, 4100: -1000, 2200: -150 })
  await post('2027-01-11', { 5400: 400, 1400: 60, 1120: -460 })
  await post('2027-02-10', { 1110: 230, 4100: -200, 2200: -30 })
  // An empty period sets no bounds, so January counts too: 15000 + 3000 = 18000 of output VAT.
  const vat = async (period: object = FEBRUARY) => {
    const { outputVatCents, inputVatCents, netVatPayableCents } = await request(
      'accounting:vat-return',
      period,
    )
    return [outputVatCents, inputVatCents, netVatPayableCents]
  }
  return { ...shop, vat }
}

test('paying the VAT of a period changes no return, nor does taking the payment back', async () => {
  using _clock = testClock('2027-01-05T09:00:00.000Z')
  const { request, post, vat } = await openTaxedBooks()
  // Pays what January owes, 150 - 60 = 90, but is dated in February. Counted as an ordinary entry,
  // it would turn February's output VAT into 3000 - 15000.
  const payment = await post('2027-02-15', { 2200: 150, 1400: -60, 1120: -90 })
  expect(await vat()).toEqual([3000, 0, 3000])
  expect(await vat({})).toEqual([18_000, 6000, 12_000])
  // February as moments in a time zone three hours ahead of UTC, where 21:00 UTC is midnight. This
  // report answers in currency units: 30 for 3000 cents.
  const range = { from: '2027-01-31T21:00:00.000Z', to: '2027-02-28T20:59:59.999Z' }
  expect(await request('reports:tax', range)).toMatchObject({ salesTax: 30, purchaseTax: 0, netTax: 30 })
  await request('accounting:reverse', { entryId: payment.id, reason: '' })
  expect(await vat()).toEqual([3000, 0, 3000])
  // the balances know of both
  const { liabilities } = await request('accounting:balance-sheet')
  // With the payment taken back, the account holds the VAT of both months again: 15000 + 3000.
  expect(liabilities).toMatchObject([{ code: '2200', amountCents: 18_000 }])
})

test('a fine that is paid with the VAT is an expense of its period', async () => {
  using _clock = testClock('2027-02-20T09:00:00.000Z')
  const { request, post } = await openTaxedBooks()
  await post('2027-02-15', { 2200: 150, 1400: -60, 5400: 5, 1120: -95 })
  const profit = async () => (await request('accounting:income-statement', FEBRUARY)).netProfitCents
  // Sales of 200.00 less the fine of 5.00. The settlement entry is left out of the return but must
  // still count here.
  expect(await profit()).toBe(19_500)
  const { rows } = await request('accounting:cost-center-report', FEBRUARY)
  expect(rows).toMatchObject([{ revenueCents: 20_000, expenseCents: 500 }])
})

// Each case gives the amounts posted in February and the expected output, input and net VAT. The
// first four leave the return at 3000, 0, 3000. The import adds 4500 of input VAT, so the net
// becomes 3000 - 4500 = -1500.
test.each<[string, Record<string, number>, number[]]>([
  ['a refund by the authority', { 1120: 60, 1400: -60 }, [3000, 0, 3000]],
  ['a payment with a fine', { 2200: 150, 1400: -60, 5400: 5, 1120: -95 }, [3000, 0, 3000]],
  ['a rounded payment', { 2200: 90.4, 1120: -90, 4300: -0.4 }, [3000, 0, 3000]],
  ['VAT from before the books', { 3900: 90, 1400: 60, 2200: -150 }, [3000, 0, 3000]],
  ['VAT on an import', { 1400: 45, 1120: -45 }, [3000, 4500, -1500]],
  ['VAT that the buyer owes', { 1400: 15, 2200: -15 }, [4500, 1500, 3000]],
  ['a corrected sale', { 4100: 100, 2200: 15, 1110: -115 }, [1500, 0, 1500]],
  ['a corrected expense', { 1110: 115, 5400: -100, 1400: -15 }, [3000, -1500, 4500]],
  ["VAT that the shop doesn't get back", { 5400: 15, 1400: -15 }, [3000, -1500, 4500]],
])('%s in the return of its period', async (_, amounts, expected) => {
  using _clock = testClock('2027-02-20T09:00:00.000Z')
  const { request, post, vat } = await openTaxedBooks()
  const { id: entryId } = await post('2027-02-15', amounts)
  expect(await vat()).toEqual(expected)
  await request('accounting:reverse', { entryId, reason: '' })
  // Holds for both kinds of entry: a reversed settlement stays out together with its reversal, and
  // any other entry is cancelled by it.
  expect(await vat()).toEqual([3000, 0, 3000])
})

test('a database from before knows which of its entries paid VAT or closed a year', async () => {
  using _clock = testClock('2027-02-20T09:00:00.000Z')
  const { db, request, post } = await openTaxedBooks()
  const reverse = (entryId: string) => request('accounting:reverse', { entryId, reason: '' })
  // The books already hold three entries, so this payment is #4 and its reversal #5. The next
  // pairs begin at #6, #8 and #10, and the one at #6, an import, must not be marked.
  await reverse((await post('2027-02-15', { 2200: 150, 1400: -60, 1120: -90 })).id)
  await reverse((await post('2027-02-15', { 1400: 45, 1120: -45 })).id)
  await reverse((await post('2027-02-15', { 2200: 20, 5400: 5, 1120: -25 })).id)
  await reverse((await post('2027-02-15', { 3900: 90, 2200: -90 })).id)
  await post('2027-02-15', { 3900: 10, 5400: -10 })
  await post('2027-02-15', { 5400: 15, 1400: -15 })
  await post('2027-02-15', { 4200: 20, 2200: 3, 1110: -23 })
  // Gives 2026 a revenue, so that its closing has something to close.
  await post('2026-12-31', { 1110: 100, 4100: -100 })
  await request('accounting:close-year', { year: 2026 })
  const settlements = () =>
    db
      .select({ description: journalEntries.description })
      .from(journalEntries)
      .where(eq(journalEntries.isSettlement, true))
      .orderBy(journalEntries.seq)
      .all()
      .map(({ description }) => description)
  const before = settlements()
  expect(before).toEqual([
    ...['Entry', 'Reversal of #4', 'Entry', 'Reversal of #8', 'Entry', 'Reversal of #10'],
    'Year-end closing 2026',
  ])

  // Puts the table back to its form before the migration. The index goes first, since SQLite
  // refuses to drop a column that an index uses.
  db.execute(
    'DROP INDEX "JournalEntry_isSettlement_idx"; ALTER TABLE "JournalEntry" DROP COLUMN "isSettlement"',
  )
  // With the column gone, the migration has to find the settlements from the entries themselves.
  db.execute(readFileSync(join(MIGRATIONS, '20261228040000_settlement_entries', 'migration.sql'), 'utf8'))
  expect(settlements()).toEqual(before)
})
