/*
 * Tests that a shelf price exported without VAT returns as the same price, with no stored price,
 * an equal one or one a cent away.
 */
import { expect, test } from 'vitest'
import { parseNumberCell } from './cells.ts'
import { priceBeforeVat } from './exported-cells.ts'
import { shelfPriceFromImport } from './imported-fields.ts'

test.each([1500, 500, 0])('at %i basis points of VAT, every shelf price survives its export', rateBps => {
  const prices = Array.from({ length: 10_000 }, (_, index) => (index + 1) / 100)
  const changed = prices.filter(price => {
    const net = parseNumberCell(priceBeforeVat(price, rateBps))
    return [undefined, price, price - 0.01, price + 0.01].some(
      stored => shelfPriceFromImport(net, rateBps, stored) !== price,
    )
  })
  expect(changed).toEqual([])
})

// 8.7 plus 15% is 10.005, which becomes 10.01; a stored 10 is also 8.70 before VAT, so it stays.
test.each([
  [8.7, undefined, 10.01],
  [8.7, 10, 10], // as an older export has it
  [8.6957, 10.01, 10],
  [8.71, 10, 10.02],
])('%d before VAT makes a product that costs %s cost %d', (net, stored, price) =>
  expect(shelfPriceFromImport(net, 1500, stored)).toBe(price),
)
