/*
 * Pins the rounding of ratios, discount shares and VAT to the halala, and the VAT number that
 * makes an invoice a standard one. The expected values are exact, some of them at or beside a
 * half, so a change in the rounding shows up here.
 */
import { expect, test } from 'vitest'
import { assertStandardIssuable, computeInvoiceKind, isValidVatNumber } from './buyer-vat.ts'
import { allocateDiscountCents, roundRatio } from './round-ratio.ts'
import { effectiveTaxRateBps, grossFromNet, lineTax, netFromGross } from './vat.ts'

// 100 × 1500 ÷ 11500 is 13.04, so 13. Halves move away from zero on both sides: 2.5 gives 3 and
// −2.5 gives −3.
test.each([
  [115, 1500, 11_500, 15],
  [100, 1500, 11_500, 13],
  [-5, 1, 2, -3],
  [5, 1, 2, 3],
  [1, 1, 3, 0],
  [2, 1, 3, 1],
  [9_007_199_254_740_991, 9_007_199_254_740_991, 9_007_199_254_740_991, 9_007_199_254_740_991],
])('%i × %i ÷ %i is %i', (amount, numerator, denominator, ratio) => {
  expect(roundRatio(amount, numerator, denominator)).toBe(ratio)
})

test('what is no exact ratio is refused', () => {
  for (const [amount, numerator, denominator] of [
    [1, 1, 0],
    [1, -1, 2],
    [1.5, 1, 2],
    [2 ** 53, 1, 2],
  ] as const)
    expect(() => roundRatio(amount, numerator, denominator)).toThrow('Invalid monetary ratio')
  // Each argument is a safe integer here, but the result, 2 ** 54, is not, so the other error is
  // thrown.
  expect(() => roundRatio(2 ** 52, 4, 1)).toThrow('Monetary amount exceeds safe range')
})

// Shares are differences between rounded running totals: 100 over 100, 200 and 300 reaches 17, 50
// and 100, hence 17, 33 and 50.
test.each([
  [100, [100, 200, 300], [17, 33, 50]],
  [1, [1, 1, 1], [0, 1, 0]],
  [2, [1, 1, 1], [1, 0, 1]],
  [5, [0, 10, 0], [0, 5, 0]],
  [0, [10], [0]],
  [5, [0, 0], [0, 0]],
])('a discount of %i over %j is %j', (discount, nets, shares) => {
  expect(allocateDiscountCents(discount, nets)).toEqual(shares)
})

test.each([
  [115, 1500, true, 15],
  [100, 1500, true, 13],
  [100, 1500, false, 15],
  [100, 0, true, 0],
])('%i at %i basis points, with VAT inside: %j, holds %i', (cents, rate, isInclusive, tax) => {
  expect(lineTax(cents, rate, isInclusive)).toBe(tax)
})

// 8.70 gives 10.005, a half that goes up to 10.01, while 8.6957 gives 10.000055 and so 10.
test.each([
  [10, 1500, 11.5],
  [0.87, 1500, 1],
  [8.7, 1500, 10.01],
  [8.6957, 1500, 10],
  [10 / 1.15, 1500, 10],
  [0.1, 500, 0.11],
  [12.34, 0, 12.34],
])('%d before VAT at %i basis points is %d on the shelf', (net, rate, gross) => {
  expect(grossFromNet(net, rate)).toBe(gross)
})

test.each([
  [11.5, 1500, 10],
  [1, 1500, 0.87],
  [0.04, 1500, 0.03],
  [12.34, 0, 12.34],
])('%d on the shelf at %i basis points is %d before VAT', (gross, rate, net) => {
  expect(netFromGross(gross, rate)).toBe(net)
})

test('no rate, or none above zero, is read as the standard one', () => {
  expect([effectiveTaxRateBps('S', 500), effectiveTaxRateBps('S', 0), effectiveTaxRateBps('Z', 500)]).toEqual(
    [500, 1500, 0],
  )
})

// Outer whitespace is tolerated, but Arabic digits are refused, not converted.
test.each([
  ['300000000000003', true],
  [' 300000000000003\n', true],
  ['30000000000003', false],
  ['3000000000000003', false],
  ['200000000000003', false],
  ['300000000000002', false],
  ['3٠٠٠٠٠٠٠٠٠٠٠٠٠3', false],
  ['', false],
  [null, false],
  [undefined, false],
])('VAT number %j', (text, valid) => expect(isValidVatNumber(text)).toBe(valid))

test('only a buyer with a VAT number gets a standard invoice', () => {
  expect(computeInvoiceKind({ buyerVatNumber: '300000000000003' })).toBe('standard')
  expect(computeInvoiceKind({ buyerVatNumber: null })).toBe('simplified')
  expect(() => assertStandardIssuable('3')).toThrow('STANDARD_REQUIRES_BUYER_VAT: ')
})
