/*
 * Pins how amounts become text: rounding of halves, padding with zeros, large and tiny numbers,
 * and the input that is refused.
 */
import { expect, test } from 'vitest'
import { formatAmount, toFixedHalfUp } from './format-decimal.ts'

// The negative rows fix the sign: -0.004 rounds to zero and loses its minus, while -0.005 rounds
// to -0.01 and keeps it.
test.each([
  [1.005, 2, '1.01'],
  [2.675, 2, '2.68'],
  [-1.005, 2, '-1.01'],
  [1.004999, 2, '1.00'],
  [-0.001, 2, '0.00'],
  [-0.004, 2, '0.00'],
  [-0.005, 2, '-0.01'],
  [10, 2, '10.00'],
  [0.1 + 0.2, 2, '0.30'],
  [999_999_999.995, 2, '1000000000.00'],
  [1e21, 2, '1000000000000000000000.00'],
  [2, 6, '2.000000'],
  [5e-7, 6, '0.000001'],
  [42, 0, '42'],
])('%d with %i decimals is %s', (value, decimals, text) => expect(toFixedHalfUp(value, decimals)).toBe(text))

test('an amount may come as text, but must hold a number', () => {
  expect(formatAmount('12.345 SAR')).toBe('12.35')
  expect(() => formatAmount('SAR')).toThrow('formatAmount: expected finite number, got SAR')
  expect(() => toFixedHalfUp(Infinity, 2)).toThrow('toFixedHalfUp: expected finite number, got Infinity')
})
