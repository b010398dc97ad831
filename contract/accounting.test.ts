/*
 * Checks the shared building blocks of accounting requests: dates, amounts, account codes and
 * fiscal years. Most cases ask firstBreach for the first complaint, so they also fix which rule
 * speaks first when several are broken.
 */
import { expect, test } from 'vitest'
import { createAccountInputSchema, fiscalYearSchema, isoDate, money } from './accounting.ts'
import { firstBreach } from './first-breach.ts'
import { schemaLabel } from './messages/schema-texts.ts'

test.each([
  ['2028-02-29', undefined],
  ['2026-03-01T09:30:00.000Z', undefined],
  ['2026-03-01T12:30:00+03:00', undefined],
  ['2026-13-01', 'Invalid date'],
  ['2026-02-30', 'Invalid date'],
  ['2026-02-30T09:30:00Z', 'Invalid date'],
  ['2026-03-01T25:00:00Z', 'Invalid date'],
  ['invoice 1', 'Invalid date'],
])('date %s', (date, breach) => expect(firstBreach(isoDate, date)).toBe(breach))

// The first two have 7 characters, the third 10 + 31 = 41; allowed are 8 to 40.
test.each(['2026-03', 'someday', `2026-03-01${' '.repeat(31)}`])('date %j has the wrong length', date => {
  expect(firstBreach(isoDate, date)).toMatch(/^A text is /)
})

test('the ledger takes more than a till does, but no more than a thousand million', () => {
  expect(firstBreach(money, 1_000_000_000)).toBeUndefined()
  expect(firstBreach(money, 1_000_000_000.01)).toMatch(/^A number is too large/)
})

// Digits of other scripts and the number 110 are refused, since codes are texts of 0 to 9.
test.each([
  ['110', true],
  ['1234567890', true],
  ['12', false],
  ['12345678901', false],
  [' 110', false],
  ['110\n', false],
  ['-110', false],
  ['١١٠', false],
  [110, false],
])('account code %j', (code, accepted) => {
  const account = { code, nameAr: 'النقد', nameEn: 'Cash', type: 'asset' }
  expect(createAccountInputSchema.safeParse(account).success).toBe(accepted)
})

// Too small, fractional and too large years must all give the same text.
test.each([0, 1999, 2026.5, 2101])('the year %d, which a form can send, is refused in words', year => {
  expect(schemaLabel(firstBreach(fiscalYearSchema, year) ?? '').ar).toBe('السنة غير صحيحة.')
})
