/*
 * Runs returnLines on made-up sales of a single product, without a database. Each case lists the
 * sold lines and a series of returns, and every return sees the sum of those before it, so
 * rounding is tested across the whole series.
 */
import { expect, test } from 'vitest'
import type { SaleLine } from '../records/sale-record.ts'
import type { Share } from './refund-shares.ts'
import { returnLines } from './return-lines.ts'

/**
 * The tax stands before the total, and all amounts are in cents.
 */
type Figures = [quantity: number, unitPrice: number, discount: number, tax: number, total: number]

/**
 * Every line has the same product and VAT treatment, so the lines of a case are refunded from one
 * pool at their average price.
 */
const soldLine = ([
  quantity,
  unitPriceCents,
  discountCents,
  taxCents,
  lineTotalCents,
]: Figures): SaleLine => ({
  seq: 1,
  id: 'line',
  saleId: 'sale',
  productId: 'tea',
  productSku: 'TEA',
  productName: 'Tea',
  productNameAr: null,
  taxRateBps: 1500,
  taxCategory: 'S',
  taxExemptionCode: null,
  modifiers: [],
  quantity,
  unitPriceCents,
  discountCents,
  taxCents,
  lineTotalCents,
})

// In the first case 1000 is split over three units as running totals of 333, 667 and 1000, giving
// 333, 334 and 333. In the second, two of three units get 667, which needs a unit price of 334 and
// a discount of 1.
test.each<{ name: string; sold: Figures[]; returns: Figures[] }>([
  {
    name: 'three discounted units, one at a time',
    sold: [[3, 400, 200, 130, 1000]],
    returns: [
      [1, 400, 67, 43, 333],
      [1, 400, 66, 44, 334],
      [1, 400, 67, 43, 333],
    ],
  },
  {
    name: 'a cheap line before a dear one raises the unit price',
    sold: [
      [1, 100, 0, 13, 100],
      [2, 450, 0, 117, 900],
    ],
    returns: [
      [2, 334, 1, 87, 667],
      [1, 333, 0, 43, 333],
    ],
  },
  {
    name: 'a dear line before a cheap one shows as a discount',
    sold: [
      [2, 450, 0, 117, 900],
      [1, 100, 0, 13, 100],
    ],
    returns: [[3, 450, 350, 130, 1000]],
  },
  {
    name: 'a sale with VAT on top of its prices',
    sold: [[2, 1000, 200, 270, 2070]],
    returns: [
      [1, 1000, 100, 135, 1035],
      [1, 1000, 100, 135, 1035],
    ],
  },
  { name: 'goods that were given away', sold: [[2, 500, 1000, 0, 0]], returns: [[1, 500, 500, 0, 0]] },
])('returned lines: $name', ({ sold, returns }) => {
  // The totals are what tells prices with VAT from prices without: the fourth case has 2000 less
  // 200 but a total of 2070.
  const original = { lines: sold.map(soldLine), subtotalCents: 0, discountCents: 0, totalCents: 0 }
  for (const [quantity, unitPrice, discount, , total] of sold) {
    original.subtotalCents += quantity * unitPrice
    original.discountCents += discount
    original.totalCents += total
  }
  const earlier: Share = { quantity: 0, lineTotalCents: 0, taxCents: 0 }
  for (const [quantity, unitPriceCents, discountCents, taxCents, lineTotalCents] of returns) {
    expect(
      returnLines(original, new Map([['tea', earlier]]), [{ productId: 'tea', quantity }]),
    ).toMatchObject([{ quantity, unitPriceCents, discountCents, taxCents, lineTotalCents }])
    // Adds the expected figures, which the assertion has just matched, so the next return starts
    // from them.
    earlier.quantity += quantity
    earlier.lineTotalCents += lineTotalCents
    earlier.taxCents += taxCents
  }
})
