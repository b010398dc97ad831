/*
 * Pins how amounts become cents and back: by their decimal digits, with halves rounded away from
 * zero on the way in.
 */
import { expect, test } from 'vitest'
import { fromCents, toBasisPoints, toCents } from './decimal.ts'

test.each([
  [1.005, 101],
  [-1.005, -101],
  [2.675, 268],
  [0.1 + 0.2, 30],
  [-0.001, 0],
  [1e-7, 0],
  [999_999_999.99, 99_999_999_999],
  [90_071_992_547_409.9, 9_007_199_254_740_990],
])('%d riyals are %d cents', (amount, cents) => expect(toCents(amount)).toBe(cents))

test('a rate keeps two places', () => {
  expect([15, 7.125].map(toBasisPoints)).toEqual([1500, 713])
})

// On the way back, `Math.round` takes a half upwards, so −12.5 becomes −12.
test.each([
  [1999, 19.99],
  [-12.5, -0.12],
])('%d cents are %d riyals', (cents, amount) => expect(fromCents(cents)).toBe(amount))

// The first amount is 9,007,199,254,741,000 cents, nine above the largest safe integer.
test('an amount that is no safe integer in cents is refused', () => {
  expect(() => toCents(Number.NaN)).toThrow(new RangeError('A finite decimal amount is required.'))
  for (const amount of [90_071_992_547_410, 1e21])
    expect(() => toCents(amount)).toThrow(new RangeError('Decimal amount exceeds supported precision.'))
})
