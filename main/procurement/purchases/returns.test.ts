/*
 * Checks what a return may take back and what it is worth. The first two tests run whole requests
 * against a test shop, for refusals and for amounts at mixed prices. The later ones call
 * `returnLines` directly with bare amounts in halalas, to prove that the rounding adds up and that
 * inconsistent earlier returns are refused.
 */
import { expect, test } from 'vitest'
import { sumOf } from '#common/sum-of.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, returnToSupplier } from '#main/testing/test-purchase.ts'
import { type ReturnLine, returnLines } from './return-lines.ts'
import { openBuyingShop, writtenByBuying } from './test-buying.ts'

test('a refused return says why, and leaves nothing', async () => {
  const shop = await openBuyingShop()
  const { tea, db, request } = shop
  const [rice, salt, other] = [
    await createProduct(shop, { name: 'Rice' }),
    await createProduct(shop),
    await createProduct(shop),
  ]
  const lines = [tea, rice, salt].map(productId => ({ productId, quantity: 3 }))
  const purchase = await buy(shop, shop.supplierId, lines)
  const earlier = await returnToSupplier(shop, purchase, { [tea]: 1 })
  // Leaves too little stock to send back 2, though the purchase itself would still allow 3.
  await request('inventory:issue', { productId: rice, quantity: 2 })
  await request('products:disable', salt)
  const before = writtenByBuying(db)

  // Most cases pair a valid tea line with a failing one, so a return that was written in part
  // would show up in the comparison. Asking for 3 teas fails because 1 of the 3 has already gone
  // back.
  for (const [original, quantities, message] of [
    [{ id: 'unknown' }, { [tea]: 1 }, 'Returns can only be created from completed purchases.'],
    [earlier, { [tea]: 1 }, 'Returns can only be created from completed purchases.'],
    [purchase, { [tea]: 1, [other]: 1 }, 'Return line must reference the original purchase.'],
    [purchase, { [tea]: 3 }, 'Return quantity exceeds the remaining purchased quantity.'],
    [purchase, { [tea]: 1, [rice]: 2 }, 'Insufficient stock to return Rice.'],
    [purchase, { [tea]: 1, [salt]: 1 }, 'One or more products are unavailable.'],
  ] as const) {
    await expect(returnToSupplier(shop, original, quantities)).rejects.toThrow(message)
    expect(writtenByBuying(db)).toEqual(before)
  }
})

test('a product bought at two prices goes back at their average, even to a disabled supplier who was paid', async () => {
  const shop = await openBuyingShop()
  const { tea, supplierId, request } = shop
  const lines = [
    { productId: tea, quantity: 1, unitPrice: 2 },
    { productId: tea, quantity: 2, unitPrice: 4 },
  ]
  const purchase = await buy(shop, supplierId, lines, { payments: [{ method: 'cash', amount: 11.5 }] })
  await request('suppliers:disable', supplierId)

  // Asked for as two lines of one unit, which are merged into a single line of 2.
  const one = { productId: tea, quantity: 1 }
  // The purchase cost 10.00 plus 1.50 VAT. Two of three units are worth 7.67 with 1.00 VAT, so
  // 6.67 net. Half of that, rounded up, is 3.34; twice 3.34 is 6.68, and the discount of 0.01
  // takes it back to 6.67.
  expect(
    await request('purchases:return', { originalPurchaseId: purchase.id, lines: [one, one] }),
  ).toMatchObject({
    subtotal: 6.68,
    discount: 0.01,
    tax: 1,
    total: 7.67,
    returnReason: null,
    lines: [{ quantity: 2, unitPrice: 3.34, discount: 0.01, recoverableTax: 0, inventoryCost: 7.67 }],
  })
  // The purchase was paid in full, so the whole 7.67 is now owed by the supplier. Both lines show
  // the same 1, because it is counted by product.
  expect(await request('purchases:get', purchase.id)).toMatchObject({
    balanceDue: -7.67,
    lines: [{ returnableQuantity: 1 }, { returnableQuantity: 1 }],
  })
  expect((await request('suppliers:get', supplierId)).balance).toBe(-7.67)
})

type Amounts = readonly [
  quantity: number,
  totalCents: number,
  taxCents: number,
  recoverableCents: number | null,
]

/**
 * With a unit price of 0, `returnLine` falls back on the net price rounded up. These tests look
 * only at the total, the VAT and its recoverable part.
 */
const lineOf = ([quantity, lineTotalCents, taxCents, recoverableTaxCents]: Amounts): ReturnLine => ({
  productId: 'tea',
  productSku: 'TEA',
  productName: 'Tea',
  productBarcode: null,
  unitName: null,
  unitPriceCents: 0,
  discountCents: 0,
  taxRateBps: 1500,
  vatRecoveryBps: null,
  inventoryCostCents: null,
  quantity,
  lineTotalCents,
  taxCents,
  recoverableTaxCents,
})
const ONE_TEA = [{ productId: 'tea', quantity: 1 }]

test.for<[string, Amounts]>([
  ['thirds', [3, 1000, 130, 65]],
  ['less than a halala of VAT for each unit', [100, 115, 15, 8]],
  ['VAT that is almost all recoverable', [48, 6900, 900, 891]],
  ['a line from before recovery was recorded', [7, 1150, 150, null]],
])('unit by unit, returns add up to the purchase exactly: %s', ([, amounts]) => {
  const [quantity, totalCents, taxCents, recoverableCents] = amounts
  const returned: ReturnLine[] = []
  // Each pass returns one unit and sees all earlier ones, so the number of lines is also the
  // number of units returned.
  while (returned.length < quantity) returned.push(...returnLines([lineOf(amounts)], returned, ONE_TEA))
  // The recoverable part of a return may not exceed its VAT, even where the two are rounded apart.
  expect(returned.filter(line => (line.recoverableTaxCents ?? 0) > line.taxCents)).toEqual([])
  // A null recoverable amount counts as the full VAT, so that case must add up to 150.
  expect([
    sumOf(returned, line => line.lineTotalCents),
    sumOf(returned, line => line.taxCents),
    sumOf(returned, line => line.recoverableTaxCents ?? 0),
  ]).toEqual([totalCents, taxCents, recoverableCents ?? taxCents])
})

// Two of three units are worth 2300 in all, so 2400 taken earlier leaves -100. With no recoverable
// VAT taken, the second unit would get 300 against a VAT of 150. In the last case 151 is left
// against 150, and the final unit is allowed no lead.
test.for<[string, Amounts]>([
  ['more than its share of the total', [1, 2400, 150, 150]],
  ['none of its recoverable VAT', [1, 1150, 150, 0]],
  ['a halala too little of it, which the last unit cannot make up', [2, 2300, 300, 299]],
])('a return is refused after one that took %s', ([, earlier]) => {
  expect(() => returnLines([lineOf([3, 3450, 450, 450])], [lineOf(earlier)], ONE_TEA)).toThrow(
    procurementMessages.returnsNeedReview.en,
  )
})
