/*
 * Covers journal entries from the outside: posting by hand, reversing, undoing a reversal, and
 * paging and filtering the journal. Manual entries are written as account codes with signed
 * amounts, positive for a debit and negative for a credit, while results are in cents. Several
 * tests begin with the clock in February and move it to March, because a month is closed once it
 * is over and what follows must be dated in an open one. Refusals are checked against the rows or
 * the audit trail as well as the message.
 */
import { like } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, sell, startShift } from '#main/testing/test-sale.ts'
import { entriesOf } from '../test-books.ts'
import { invoiceOf, openEmptyBooks, PDF } from './test-entries.ts'

const NOW = '2027-03-10T09:00:00.000Z'
/**
 * Claims to be a PNG but holds a PDF, so it fails the content check and not the size check.
 */
const BAD_FILE = invoiceOf('image/png', '%PDF-1')

test('a manual entry is posted as written, with its invoice', async () => {
  using _clock = testClock(NOW)
  const { db, request, post, ids } = await openEmptyBooks()
  expect(await request('accounting:next-number')).toBe(1)
  // 1.005 must round up to 101 cents, although its binary value lies slightly below. With 15 cents
  // the debits are 116, which equals the credit of 1.16.
  const entry = await post(
    '2027-02-10',
    { 5400: 1.005, 1400: 0.15, 1120: -1.16 },
    { description: ' Rent ', reference: ' A-7 ', attachment: { ...PDF, fileName: 'a/b:c\t.pdf ' } },
  )
  const line = { memo: null, partyType: null, partyId: null }
  expect(entry).toMatchObject({
    number: 1,
    entryDate: '2027-02-10T09:00:00.000Z',
    description: 'Rent',
    sourceType: 'manual',
    reference: 'A-7',
    totalCents: 116,
    attachment: { fileName: 'a_b_c_.pdf', mimeType: 'application/pdf', sizeBytes: 6 },
    lines: [{ accountCode: '1120', creditCents: 116 }, { accountCode: '1400', debitCents: 15 }, {}],
  })
  // Numeric keys of an object are enumerated in ascending order, so 5400 is the last line although
  // it was written first.
  expect(entry.lines[2]).toEqual({
    ...line,
    accountId: ids.get('5400'),
    accountCode: '5400',
    debitCents: 101,
    creditCents: 0,
    accountNameAr: 'مصروفات عامة',
    accountNameEn: 'General expenses',
  })
  expect(await request('accounting:journal')).toEqual({ total: 1, page: 1, pageSize: 50, items: [entry] })
  // The audit trail has the file name as it was sent, whereas the entry shows the cleaned one.
  const posted = { number: 1, reference: 'A-7', attachment: 'a/b:c\t.pdf' }
  expect(auditTrail(db, like(auditLogs.action, 'accounting.entry.%'))).toEqual([
    ['accounting.entry.manual', 'JournalEntry', entry.id, posted],
  ])
})

test.each<[string, Record<string, number>, object]>([
  ['Unknown account on a line.', { 1200: 5, unknown: 0 }, {}],
  ['Account 1100 cannot be posted to.', { 1200: 5, 1100: 0 }, {}],
  ['Account 1200 is a control account and cannot be posted to manually.', { 4000: 5, 1200: 0 }, {}],
  [
    'Each line must have exactly one positive amount (debit or credit).',
    { 5400: 5, 1110: 0.001 },
    { attachment: BAD_FILE },
  ],
  ['The invoice file content does not match its type.', { 5400: 5, 1110: -4 }, { attachment: BAD_FILE }],
  ['Journal entry is not balanced (500 vs 400).', { 5400: 5, 1110: -4 }, { attachment: PDF }],
  ['The accounting period is locked for this date.', { 5400: 5, 1110: -5 }, { attachment: PDF }],
])('refused for its first fault, and nothing stays: %s', async (message, amounts, fields) => {
  using _begin = testClock('2027-02-10T09:00:00.000Z')
  const { db, request, post } = await openEmptyBooks()
  // The books begin in February, and only from March on is that month over and closed.
  using _now = testClock(NOW)
  await request('accounting:close-month', { year: 2027, month: 2 })
  const before = allRows(db)
  await expect(post('2027-02-28', amounts, fields)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message,
  })
  // Includes the invoice: a good file of a refused entry must not stay either.
  expect(allRows(db)).toEqual(before)
})

test('a line takes an active cost centre, and its reversal has the same', async () => {
  const { db, request, ids } = await openEmptyBooks()
  const { id: costCenterId } = await request('accounting:create-cost-center', { code: 'BAR', name: 'Bar' })
  const post = () =>
    request('accounting:post-manual', {
      date: NOW,
      description: 'Ice',
      lines: [
        { accountId: ids.get('5400'), debit: 5, credit: 0, costCenterId, memo: 'Cubes' },
        { accountId: ids.get('1110'), debit: 0, credit: 5 },
      ],
    })
  const { id: entryId } = await post()
  // With an empty reason the description ends after the number, without a colon.
  await request('accounting:reverse', { entryId, reason: '' })
  expect(entriesOf(db)).toEqual([
    'Ice: general_expense 500, cash -500',
    'Reversal of #1: general_expense -500, cash 500',
  ])
  const cubes = { costCenterId, memo: 'Cubes' }
  // Two lines of the entry, then two of its reversal. The cost centre and memo belong to the
  // single line and don't spread to the cash line.
  expect(allRows(db).JournalLine).toMatchObject([cubes, { costCenterId: null }, cubes, { memo: null }])

  // Switching the centre off affects new entries; the lines above were posted while it was active.
  await request('accounting:update-cost-center', { id: costCenterId, isActive: false })
  await expect(post()).rejects.toThrow('Unknown or inactive cost centre on a line.')
})

test('an entry of a closed month is reversed today, and its document is not posted again', async () => {
  using _begin = testClock('2027-02-10T09:00:00.000Z')
  const shop = await openEmptyBooks()
  const { db, request } = shop
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 100 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }], onAccount(noor, 11.5))
  const [sale] = (await request('accounting:journal', { sourceType: 'sale' })).items
  using _now = testClock(NOW)
  await request('accounting:close-month', { year: 2027, month: 2 })

  const reverse = (entryId?: string) => request('accounting:reverse', { entryId, reason: ' Twice ' })
  // The sale's own month is closed, so the reversal takes today's date instead of the sale's.
  const reversal = await reverse(sale?.id)
  expect(reversal).toMatchObject({
    entryDate: NOW,
    description: `Reversal of #${sale?.number}: Twice`,
    attachment: null,
    sourceType: 'reversal',
    sourceId: sale?.id,
    reversesId: sale?.id,
  })
  // Only the sides are swapped. Accounts, parties and the order of the lines stay the same.
  expect(reversal.lines).toEqual(
    sale?.lines.map(line => ({ ...line, debitCents: line.creditCents, creditCents: line.debitCents })),
  )
  // The customer must stay on the line, or the receivable of 1150 would be cleared in the books
  // but not for Noor.
  expect(reversal.lines[0]).toMatchObject({ partyType: 'customer', partyId: noor, creditCents: 1150 })

  await expect(reverse(sale?.id)).rejects.toThrow('This entry was already reversed.')
  await expect(reverse('unknown')).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })
  const entries = entriesOf(db).length
  // A reversed entry still counts as the posting of its document. Otherwise reconciling would post
  // the sale anew and defeat the reversal.
  expect(await request('accounting:reconcile')).toEqual({ posted: 0, failed: 0 })
  expect(entriesOf(db)).toHaveLength(entries)
  expect(auditTrail(db, like(auditLogs.action, 'accounting.entry.%'))).toEqual([
    ['accounting.entry.reverse', 'JournalEntry', sale?.id, { reversalId: reversal.id, reason: 'Twice' }],
  ])
})

test('the reversal of an automatic entry can be undone, and the entry then counts as before', async () => {
  using _begin = testClock('2027-02-10T09:00:00.000Z')
  const shop = await openEmptyBooks()
  const { request } = shop
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 100 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }], onAccount(noor, 11.5))
  const reverse = (entryId?: string) => request('accounting:reverse', { entryId, reason: '' })
  /** The entries that can be reversed and those that are, by their numbers. */
  const marks = async () => {
    const { items } = await request('accounting:journal')
    const numbers = (some: typeof items) => some.map(({ number }) => number).sort()
    return {
      reversible: numbers(items.filter(({ canBeReversed }) => canBeReversed)),
      reversed: numbers(items.filter(({ reversedById }) => reversedById)),
    }
  }
  const isHealthy = async () => (await request('accounting:integrity')).healthy
  const [sale] = (await request('accounting:journal', { sourceType: 'sale' })).items
  const before = await marks()
  expect(before).toEqual({ reversible: [sale?.number], reversed: [] })

  const mistake = await reverse(sale?.id)
  // Noor still owes the 1150, but the receivables in the books no longer contain it, and the
  // integrity check has to notice.
  expect(await isHealthy()).toBe(false)
  using _later = testClock(NOW)
  await request('accounting:close-month', { year: 2027, month: 2 })
  // Reversing the reversal is how an automatic entry is restored, since the same sale isn't posted
  // a second time.
  const undone = await reverse(mistake.id)
  expect(undone).toMatchObject({ entryDate: NOW, reversesId: mistake.id, canBeReversed: false })
  expect(undone.lines).toEqual(sale?.lines)
  expect(await isHealthy()).toBe(true)
  // The sale can be reversed again and no longer counts as reversed; the mistaken reversal does.
  expect(await marks()).toEqual({ reversible: [sale?.number], reversed: [mistake.number] })
  // the debt is as old as the sale
  const { totals } = await request('accounting:aging', { kind: 'customer', asOf: '2027-03-31' })
  // On 31 March the sale of 10 February is 49 days old, but the undoing of 10 March only 21. The
  // amount must therefore be in the older column.
  expect(totals).toMatchObject({ currentCents: 0, d30Cents: 1150 })
  await expect(reverse(mistake.id)).rejects.toThrow('This entry was already reversed.')
  // Undoing goes one level deep. To take the sale out again, the sale itself is reversed, as
  // below.
  await expect(reverse(undone.id)).rejects.toThrow('A reversal entry cannot be reversed.')

  // this time it is meant, or another mistake
  const again = await reverse(sale?.id)
  // The round can be repeated: a second reversal breaks the agreement with the customer's balance
  // again, and undoing it restores it.
  expect(await isHealthy()).toBe(false)
  await reverse(again.id)
  expect(await isHealthy()).toBe(true)
})

test('the reversal of a manual entry stays: what it says can be entered again', async () => {
  const { request, post } = await openEmptyBooks()
  const { id } = await post(NOW, { 5400: 1, 1110: -1 })
  const reversal = await request('accounting:reverse', { entryId: id, reason: '' })
  // Unlike that of a sale, because a manual entry has no document that would stay without a
  // posting.
  expect(reversal.canBeReversed).toBe(false)
  await expect(request('accounting:reverse', { entryId: reversal.id, reason: '' })).rejects.toThrow(
    'A reversal entry cannot be reversed.',
  )
})

test('the journal is paged and filtered, and shows a sale of this moment', async () => {
  const shop = await openEmptyBooks()
  const { request, post, ids } = shop
  await post('2027-02-28', { 5400: 1, 1110: -1 })
  // Late in the evening by UTC, and the filter for 1 March below must still include it.
  await post('2027-03-01T20:59:59.999Z', { 5400: 2, 1120: -2 })
  await post('2027-03-02', { 5400: 3, 1110: -3 })
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }])

  const shown = async (query: object) => {
    const { total, items } = await request('accounting:journal', query)
    // The total counts all matches, while the amounts are those of the requested page.
    return [total, ...items.map(({ totalCents }) => totalCents)]
  }
  expect(await shown({ sourceType: 'sale' })).toEqual([1, expect.any(Number)])
  const manual = { sourceType: 'manual' }
  expect(await shown(manual)).toEqual([3, 300, 200, 100])
  // The newest come first, so with two to a page 300 and 200 fill the first, and 100 is left for
  // the second.
  expect(await shown({ ...manual, page: 2, pageSize: 2 })).toEqual([3, 100])
  expect(await shown({ from: '2027-03-01', to: '2027-03-01' })).toEqual([1, 200])
  // The entry of 200 was paid from the bank, 1120, and so has no line on the cash account.
  expect(await shown({ ...manual, accountId: ids.get('1110') })).toEqual([2, 300, 100])
  expect(await shown({ accountId: ids.get('3300') })).toEqual([0])
})
