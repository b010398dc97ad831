/*
 * Checks how an order's total is reconciled with the prices of its items: a surplus becomes a line
 * of fees, a shortfall a discount on the sale, and a difference small enough to be rounding goes
 * into the dearest line. Orders are recorded at once, or opened as tickets that are then collected
 * or settled, and the stored sale is read back. Orders are given in cents, while sales show
 * riyals.
 */
import { expect, test } from 'vitest'
import { ONLINE_FEES_NAME, ONLINE_FEES_NAME_AR, ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { cartOf, returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { item, openPlatformShop, orderOf } from './test-platform-order.ts'

const tea = item('Tea', 2000)

// Each row has the items, the total in cents, the expected line totals, the discount and the VAT
// within the total. Tea for 20.00 with 35.00 owed leaves 15.00 of fees, and 35 × 15 / 115 is 4.57.
// In the rounded row, 1000 is 1 cent above 999, within the 1.5 that three units allow, so the line
// becomes 10.00 and is split into 6.66 and 3.34.
test.each([
  ['more than the dishes', [tea], 3500, [20, 15], 0, 4.57],
  ['less than the dishes', [tea], 1500, [15], 5, 1.96],
  ['less than any dish', [tea, item('Tea', 1000)], 300, [2, 1], 27, 0.39],
  ['nothing but the delivery', [item('Tea', 0)], 1500, [0, 15], 0, 1.96],
  ['nothing at all', [item('Tea', 0)], 0, [0], 0, 0],
  ['a price that was rounded', [item('Tea', 999, { quantity: 3 })], 1000, [6.66, 3.34], 0, 1.31],
  ['a discount on dishes without VAT too', [tea, item('Zero', 1000)], 2250, [15, 7.5], 7.5, 1.96],
] as const)(
  'the invoice comes to what the customer owes: %s',
  async (_, items, totalCents, lines, off, tax) => {
    const shop = await openPlatformShop()
    await createProduct(shop, { name: 'Zero', taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' })
    const { saleId } = await shop.record({ ...orderOf(...items), totalCents })
    const sale = await shop.request('sales:get', saleId)
    const amount = totalCents / 100
    expect(sale).toMatchObject({ total: amount, discount: off, tax, payments: [{ amount }] })
    // Both sides are sorted by amount, so that the order of the lines doesn't matter here.
    expect(sale.lines.map(line => line.lineTotal).sort((a, b) => b - a)).toEqual(
      lines.toSorted((a, b) => b - a),
    )
  },
)

test('fees are a line of their own, which can go back and moves no stock', async () => {
  const shop = await openPlatformShop()
  await startShift(shop)
  const { saleId } = await shop.record({ ...orderOf(tea, item('Soup', 1000)), totalCents: 4500 })
  const { lines } = await shop.request('sales:get', saleId)
  const fees = lines.find(line => line.productSku === ONLINE_FEES_SKU)
  expect(fees).toMatchObject({
    productName: ONLINE_FEES_NAME,
    productNameAr: ONLINE_FEES_NAME_AR,
    taxCategory: 'S',
    lineTotal: 15,
  })
  const id = fees?.productId ?? ''
  expect(await returnGoods(shop, { id: saleId }, { [id]: 1 })).toMatchObject({ total: 15, tax: 1.96 })
  // The fees have no balance even after a sale and a return, while the tea that was sold is
  // missing from the stock.
  expect([balanceOf(shop.db, id), balanceOf(shop.db, shop.tea)]).toEqual([0, 9])
})

test('an order is also sold if somebody has disabled what only online orders are sold with', async () => {
  const shop = await openPlatformShop()
  // Soup has no product and 15.00 goes beyond it, so this order needs both the product for
  // unmatched items and the one for fees.
  const order = { ...orderOf(item('Soup', 1000)), totalCents: 2500 }
  const { saleId } = await shop.record(order)
  const { lines } = await shop.request('sales:get', saleId)
  for (const { productId } of lines) await shop.request('products:disable', productId)
  // Needs an id of its own, or the earlier sale would be returned with created false.
  expect(await shop.record({ ...order, onlineOrderId: 'order-2' })).toMatchObject({ created: true })
})

test('a cashier who may give no discount collects the platform’s, and no more', async () => {
  const shop = await openPlatformShop()
  const order = { ...orderOf(tea), totalCents: 1500 }
  const sami = await shop.signIn('sami')
  const saleId = shop.open(order, sami)
  expect(await shop.request('sales:get', saleId)).toMatchObject({ total: 15, discount: 5 })
  await startShift(shop)
  const cart = await cartOf(shop, saleId)
  // One halala above the platform's 5.00 is refused, and so is the same 5.00 without the ticket.
  await expect(sell(shop, cart, { saleId, saleDiscount: 5.01 })).rejects.toThrow('discount')
  await expect(sell(shop, [{ productId: shop.tea }], { saleDiscount: 5 })).rejects.toThrow('discount')
  // A tea added at the catalog price brings 20.00 + 11.50 - 5.00 = 26.50, and the discount stays
  // as it was.
  const more = [...cart, { productId: shop.tea }]
  expect(await sell(shop, more, { saleId, saleDiscount: 5 })).toMatchObject({
    status: 'completed',
    discount: 5,
    total: 26.5,
  })
})

test('a ticket that is settled by itself keeps its fees or its discount', async () => {
  // Tea costs 20.00 here, so the first total means a discount of 5.00 and the second means fees of
  // 15.00.
  for (const totalCents of [1500, 3500]) {
    const shop = await openPlatformShop()
    const { saleId } = await shop.settle(shop.open({ ...orderOf(tea), totalCents }))
    const amount = totalCents / 100
    expect(await shop.request('sales:get', saleId)).toMatchObject({ total: amount, payments: [{ amount }] })
  }
})
