/*
 * Checks the round trip between a shelf price and its text before VAT: a known price survives
 * while its text and rate stand, and is worked out anew otherwise. The upper limit is tested on
 * both paths.
 */
import { expect, test } from 'vitest'
import { knownPriceOf, shelfPriceToSave } from './shelf-price.ts'

test.each([
  // stored or typed, rate, before VAT
  [10, 1500, '8.7'],
  [11.5, 1500, '10'],
  [12, 1500, '10.43'],
  [12, 0, '12'],
])(
  'a shelf price of %d at %d bps shows as %s before VAT, and is kept unless that is edited',
  (gross, rateBps, netText) => {
    const known = knownPriceOf(gross, rateBps)
    expect(known.netText).toBe(netText)
    expect(shelfPriceToSave(netText, rateBps, known)).toBe(gross)
  },
)

test.each([
  ['8.71', 1500, 10.02],
  ['8.7', 0, 8.7], // the VAT rate has changed since
  ['869565217.38', 1500, 999_999_999.99],
  ['869565217.4', 1500, undefined],
  ['99999999999999999999999', 1500, undefined],
])('a net price of %s at %d bps is saved as %s', (netText, rateBps, shelfPrice) => {
  // The known price is 10 at 1500 bps, with the text 8.7. The first row differs from it in text
  // and the second in rate, so neither may return 10.
  expect(shelfPriceToSave(netText, rateBps, knownPriceOf(10, 1500))).toBe(shelfPrice)
})

test('a typed shelf price above the largest amount is none', () => {
  const known = knownPriceOf(1_000_000_000, 1500)
  expect(shelfPriceToSave(known.netText, 1500, known)).toBeUndefined()
})
