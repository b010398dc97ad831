/*
 * Follows the unit price that a new purchase proposes while products are created, imported, bought
 * and sent back, asking through the request channel each time.
 */
import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { openBuyingShop } from './test-buying.ts'

test('a purchase is offered the last price paid, else the purchase price, and never the selling price', async () => {
  const shop = await openBuyingShop()
  const { supplierId } = shop
  const offered = async (productId: string) =>
    (await shop.request('purchases:offered-prices', [productId]))[productId]
  const rice = await createProduct(shop, { purchasePrice: 7, sellingPrice: 11.5 })
  const atCost = await createProduct(shop, { purchasePrice: 10, sellingPrice: 11.5 })
  const formMade = await createProduct(shop, { sku: 'TEA', purchasePrice: undefined, sellingPrice: 10 })
  // The tea has only a selling price, and both it and an unknown id are answered with 0 instead of
  // an error.
  expect(await Promise.all([rice, atCost, formMade, 'unknown'].map(offered))).toEqual([7, 10, 0, 0])

  const importTea = (prices: object) =>
    shop.request('products:import-execute', {
      rows: [{ sku: 'TEA', name: 'Tea', unit: 'pc', ...prices }],
      duplicateSkuMode: 'update',
    })
  // an edited export repeats the price that stands in for the purchase price
  await importTea({ purchasePrice: '8.70', sellingPrice: '20' })
  expect(await offered(formMade)).toBe(0)
  await importTea({ purchasePrice: '8.5', sellingPrice: '20' })
  expect(await offered(formMade)).toBe(8.5)

  await buy(shop, supplierId, [{ productId: rice, unitPrice: 6 }])
  await buy(shop, await createSupplier(shop), [{ productId: rice, unitPrice: 6.5 }])
  await buy(shop, supplierId, [{ productId: rice, unitPrice: 0 }])
  // The purchase at 0 is passed over, and 6.50 beats 6 because it was bought later, though from
  // another supplier.
  expect(await offered(rice)).toBe(6.5)

  // only the rice was mistyped, and goes back
  const mistyped = await buy(shop, supplierId, [{ productId: rice, unitPrice: 65 }, { productId: atCost }])
  expect(await offered(rice)).toBe(65)
  await returnToSupplier(shop, mistyped, { [rice]: 1 })
  // Once the rice has gone back, 65 no longer counts, although the other line of that purchase is
  // kept.
  expect(await offered(rice)).toBe(6.5)
})
