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
  // as the product form makes them, and as the café's does for a dish without VAT
  const formMade = await createProduct(shop, { purchasePrice: 8.7, sellingPrice: 10 })
  const exempt = await createProduct(shop, { purchasePrice: 10, sellingPrice: 10, taxCategory: 'Z' })
  expect(await Promise.all([rice, formMade, exempt, 'unknown'].map(offered))).toEqual([7, 0, 0, 0])

  await buy(shop, supplierId, [{ productId: rice, unitPrice: 6 }])
  await buy(shop, await createSupplier(shop), [{ productId: rice, unitPrice: 6.5 }])
  await buy(shop, supplierId, [{ productId: rice, unitPrice: 0 }])
  expect(await offered(rice)).toBe(6.5)

  const mistyped = await buy(shop, supplierId, [{ productId: rice, unitPrice: 65 }])
  expect(await offered(rice)).toBe(65)
  await returnToSupplier(shop, mistyped, { [rice]: 1 })
  expect(await offered(rice)).toBe(6.5)
})
