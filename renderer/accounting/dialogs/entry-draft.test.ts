/*
 * Checks how typed text becomes cents, a verdict on posting and a request. The cases build lines
 * with linesOf and hand them to the pure functions of the draft, so no form is rendered. Amounts
 * stay text until totalsOf or entryRequest parses them, which is why half-typed input is tested
 * too.
 */
import { expect, test } from 'vitest'
import {
  BLANK_ENTRY,
  blankLineAfter,
  type EntryLine,
  entryRequest,
  isPostable,
  totalsOf,
  withDecimals,
  withLineEdit,
} from './entry-draft.ts'

/** Each line is written "account debit credit"; a dash is an empty field. */
const linesOf = (...lines: string[]): EntryLine[] =>
  lines.map((text, index) => {
    // Only a word that is a lone dash is emptied, so "-10" keeps its minus. Words left out are
    // empty as well: "a" gives an account and no amounts.
    const [accountId = '', debit = '', credit = ''] = text.split(' ').map(word => word.replace(/^-$/, ''))
    return { key: index + 1, accountId, memo: '', debit, credit, costCenterId: '' }
  })

// Totals come from rounded cents, the verdict also from each line by itself. "rent 10 5" with
// "bank - 5" balances at 1000 and still fails, because one line holds both sides. 1.005 * 100
// falls just under 100.5 in binary, so it rounds to 100 and matches 1. 0.001 gives 0 cents, and a
// total of zero can't be posted.
test.each<[string, string[], boolean, [number, number]]>([
  ['rent paid from the bank', ['rent 1500 -', 'bank - 1500.'], true, [150_000, 150_000]],
  ['three lines', ['rent 100 -', 'vat 15 0', 'bank - 115.00'], true, [11_500, 11_500]],
  ['sides that differ by a halala', ['rent 10 -', 'bank - 10.01'], false, [1000, 1001]],
  ['a line without its account', ['- 10 -', 'bank - 10'], false, [1000, 1000]],
  ['a line with both amounts', ['rent 10 5', 'bank - 5'], false, [1000, 1000]],
  ['a line with no amount', ['rent 10 -', 'bank - 10', 'cash - -'], false, [1000, 1000]],
  ['a negative amount', ['rent -10 -', 'bank - -10'], false, [-1000, -1000]],
  ['a half-typed amount', ['rent . -', 'bank - -'], false, [0, 0]],
  ['less than a halala', ['rent 0.001 -', 'bank - 0.001'], false, [0, 0]],
  ['a third decimal, which the service rounds differently', ['rent 1.005 -', 'bank - 1'], true, [100, 100]],
  ['more than a request takes', ['rent 1000000000 -', 'bank - 1000000000'], false, [1e11, 1e11]],
])('%s', (_, texts, isAccepted, [debitCents, creditCents]) => {
  const lines = linesOf(...texts)
  expect(totalsOf(lines)).toMatchObject({ debitCents, creditCents })
  expect(isPostable({ ...BLANK_ENTRY, description: 'Rent', lines })).toBe(isAccepted)
  expect(isPostable({ ...BLANK_ENTRY, description: ' ', lines })).toBe(false)
})

// The second half matters when a field is left: the row then sends the empty side as '', which
// must not wipe the 7 on the other side.
test('an amount typed on one side empties the other, and an emptied one leaves it', () => {
  const [line] = withLineEdit(linesOf('rent - 7'), 1, { debit: '5' })
  expect(line).toMatchObject({ debit: '5', credit: '' })
  expect(withLineEdit(linesOf('rent - 7'), 1, { debit: '' })).toMatchObject([{ credit: '7' }])
})

// Keys 1 and 3 remain, so the next is 4. Counting the lines instead would give 3 again.
test('a line added after a removed one gets a key of its own', () => {
  const lines = linesOf('a', 'b', 'c').filter(({ key }) => key !== 2)
  expect(lines.map(({ key }) => key)).not.toContain(blankLineAfter(lines).key)
})

// The draft's undefined attachment needs no mention below, since toEqual ignores undefined
// properties.
test('the request has the lines in their order, and nothing for what is blank', () => {
  const [rent, bank] = linesOf('rent 1500.5 -', 'bank - 1500.50')
  const lines = [{ ...rent, memo: ' March ', costCenterId: 'olaya' } as EntryLine, bank as EntryLine]
  const request = entryRequest({ ...BLANK_ENTRY, description: 'Rent', reference: ' ', lines }, 'today')
  expect(request).toEqual({
    date: 'today',
    description: 'Rent',
    reference: null,
    lines: [
      { accountId: 'rent', debit: 1500.5, credit: 0, memo: 'March', costCenterId: 'olaya' },
      { accountId: 'bank', debit: 0, credit: 1500.5, memo: null, costCenterId: null },
    ],
  })
})

// Padding only lengthens a fraction, so 1.005 keeps its third decimal, and text without a digit
// comes back as typed.
test.each([
  ['1500', '1500.00'],
  ['12.5', '12.50'],
  ['.5', '0.50'],
  ['1.005', '1.005'],
  ['-3.', '-3.00'],
  ['', ''],
  ['-', '-'],
])('"%s" stands in its column as "%s"', (typed, shown) => expect(withDecimals(typed)).toBe(shown))
