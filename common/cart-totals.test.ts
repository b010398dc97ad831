/*
 * Checks the pricing of carts from the outside, through the line figures and the four sums. The
 * builders `product` and `line` give small defaults, so each test names just what matters to it.
 * Amounts go in as riyals and come out as cents; without `INCLUSIVE` the VAT is added on top.
 */
import { expect, test } from 'vitest'
import { type CartLine, calculateCartTotals, calculateChange, type PricingProduct } from './cart-totals.ts'

const INCLUSIVE = { pricesIncludeTax: true }
const product = (id: string, fields: Partial<PricingProduct> = {}): PricingProduct => ({
  id,
  sku: id,
  name: id,
  sellingPriceCents: 0,
  taxRateBps: 1500,
  ...fields,
})
const line = (
  productId: string,
  unitPrice: number,
  quantity = 1,
  fields: Partial<CartLine> = {},
): CartLine => ({
  productId,
  unitPrice,
  quantity,
  ...fields,
})
/**
 * The order is subtotal, discount, VAT, total; the expected arrays below rely on it.
 */
const figures = ({
  subtotalCents,
  discountCents,
  taxCents,
  totalCents,
}: ReturnType<typeof calculateCartTotals>) => [subtotalCents, discountCents, taxCents, totalCents]

// The nets are 2300, 500 and 600 cents, so a discount of 100 splits into 68, 14 and 18. Line A
// then keeps 2232, which contains 2232 × 15 / 115 = 291 of VAT.
test('a discount on the sale lowers the VAT of each line in proportion', () => {
  const cart = calculateCartTotals(
    [line('A', 11.5, 2), line('B', 5.75, 1, { discount: 0.75 }), line('C', 2, 3)],
    [product('A'), product('B'), product('C', { taxCategory: 'Z' })],
    1,
    [],
    INCLUSIVE,
  )
  expect(cart.lines.map(each => [each.discountCents, each.taxCents, each.lineTotalCents])).toEqual([
    [0, 291, 2232],
    [75, 63, 486],
    [0, 0, 582],
  ])
  expect(figures(cart)).toEqual([3475, 175, 354, 3300])
})

// In the first case 30,000 less 1000 leaves 29,000, and 15% of that adds 4350.
test.each<[string, CartLine, number, number[]]>([
  ['a purchase adds VAT on top', line('A', 100, 3), 10, [30_000, 1000, 4350, 33_350]],
  ['no line discount goes below nothing', line('A', 5, 1, { discount: 9 }), 0, [500, 500, 0, 0]],
  ['nor does a discount on the sale', line('A', 5, 1, { discount: 2 }), 9, [500, 500, 0, 0]],
  ['an exempt line has no VAT', line('A', 5, 2, { taxCategory: 'E' }), 0, [1000, 0, 0, 1000]],
])('%s', (_, only, saleDiscount, expected) => {
  expect(figures(calculateCartTotals([only], [product('A')], saleDiscount))).toEqual(expected)
})

// One unit costs 1000 + 150 + 300 = 1450 cents, and two make 2900. The same option chosen twice
// stays two entries, and the note is trimmed.
test('options are priced for each unit, and a free note stands after them', () => {
  const option = { optionId: 'milk', quantity: 1 }
  const only = line('A', 10, 2, {
    modifiers: [option, { ...option, quantity: 2 }],
    manualAddition: ' no ice ',
  })
  const snapshots = [{ optionId: 'milk', name: 'Milk', priceCents: 150 }]
  const cart = calculateCartTotals([only], [product('A')], 0, snapshots, INCLUSIVE)
  expect(cart.totalCents).toBe(2900)
  expect(cart.lines[0]?.modifiers.map(each => [each.optionId, each.name, each.quantity])).toEqual([
    ['milk', 'Milk', 1],
    ['milk', 'Milk', 2],
    [null, 'no ice', 1],
  ])
  expect(() => calculateCartTotals([only], [product('A')], 0)).toThrow('Unknown modifier option: milk')
  expect(() => calculateCartTotals([only], [], 0)).toThrow('Unknown product: A')
})

// The product's code serves category Z, but E replaces it. A code on the line goes before the
// product's.
test('the reason for charging no VAT follows the category', () => {
  const codeOf = (fields: Partial<CartLine>) =>
    calculateCartTotals([line('A', 1, 1, fields)], [product('A', { taxExemptionCode: 'VATEX-SA-32' })], 0)
      .lines[0]?.taxExemptionCode
  expect(codeOf({})).toBeNull()
  expect(codeOf({ taxCategory: 'Z' })).toBe('VATEX-SA-32')
  expect(codeOf({ taxCategory: 'E' })).toBe('VATEX-SA-29')
  expect(codeOf({ taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-NONE' })).toBe('VATEX-SA-35')
})

test.each([
  [1000, 1500, 500],
  [1000, 900, 0],
])('a total of %i paid with %i leaves %i in change', (total, paid, change) => {
  expect(calculateChange(total, paid)).toBe(change)
})
