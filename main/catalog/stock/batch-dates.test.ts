/*
 * Checks how batch dates and numbers are read, which faults are refused, and in what order. The
 * `check` helper fixes the clock, since a production date is compared with the present.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { checkBatchDates } from './batch-dates.ts'

function check(texts: Parameters<typeof checkBatchDates>[0], trackExpiry = false, productName?: string) {
  // Noon on 1 March 2027, local time, as months count from 0. The clock is disposed when `check`
  // returns.
  using _clock = testClock(new Date(2027, 2, 1, 12).toISOString())
  return checkBatchDates(texts, { trackExpiry, productName })
}

test('a date without a time covers the whole day in the time zone of the shop', () => {
  expect(
    check({ producedAt: '2027-03-01', expiresAt: ' 2027-03-01 ', batchNumber: ` ${'7'.repeat(70)}` }),
  ).toEqual({
    producedAt: new Date(2027, 2, 1),
    expiresAt: new Date(2027, 2, 1, 23, 59, 59, 999),
    batchNumber: '7'.repeat(60),
  })
})

test('a timestamp is kept as it is, an expiry may be in the past, and all fields are optional', () => {
  // Midnight at +03:00 is 21:00 UTC on the day before.
  const expiresAt = new Date('2020-01-31T21:00:00Z')
  const none = { producedAt: null, expiresAt: null, batchNumber: null }
  expect(check({ expiresAt: '2020-02-01T00:00+03:00' }, true)).toEqual({ ...none, expiresAt })
  expect(check({ producedAt: '', expiresAt: null, batchNumber: ' ' })).toEqual(none)
})

test.each([
  ['Invalid production date.', { producedAt: 'yesterday', expiresAt: 'soon' }],
  ['Invalid expiry date.', { expiresAt: '2027-02-30' }],
  ['Invalid expiry date.', { expiresAt: '2027-02-30T10:00Z' }],
  ['Invalid expiry date.', { expiresAt: '01/04/2027' }],
  ['Invalid expiry date.', { expiresAt: '0027-04-01' }],
  ['Expiry date is required for this product.', { producedAt: '2027-04-01' }],
  ['Production date cannot be in the future.', { producedAt: '2027-03-02', expiresAt: '2027-03-01' }],
  ['Expiry date must be after the production date.', { producedAt: '2027-02-02', expiresAt: '2027-02-01' }],
])('%s %j', (error, texts) => {
  // Rows with two faults show the order of the checks: with `yesterday` and `soon`, the production
  // date is reported.
  expect(() => check(texts, true)).toThrow(error)
  // With a product name, the same fault names it before the period.
  expect(() => check(texts, true, 'Tea')).toThrow(error.replace('.', ' (Tea).'))
})
