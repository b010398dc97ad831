import { expect, test } from 'vitest'
import { initialPriceOf, shelfPriceToSave } from './shelf-price.ts'

test.each([
  // stored, rate, before VAT
  [10, 1500, '8.7'],
  [11.5, 1500, '10'],
  [12, 1500, '10.43'],
  [12, 0, '12'],
])('a shelf price of %d at %d bps opens as %s, and is kept unless edited', (gross, rateBps, netText) => {
  const initial = initialPriceOf(gross, rateBps)
  expect(initial.netText).toBe(netText)
  expect(shelfPriceToSave({ netText, net: Number(netText), rateBps, initial })).toBe(gross)
})

test.each([
  ['8.71', 1500, 10.02],
  ['8.7', 0, 8.7], // the VAT rate has changed since
  ['869565217.38', 1500, 999_999_999.99],
  ['869565217.4', 1500, undefined],
  ['99999999999999999999999', 1500, undefined],
])('a net price of %s at %d bps is saved as %s', (netText, rateBps, shelfPrice) => {
  const initial = initialPriceOf(10, 1500)
  expect(shelfPriceToSave({ netText, net: Number(netText), rateBps, initial })).toBe(shelfPrice)
})
