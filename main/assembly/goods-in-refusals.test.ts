/*
 * Tries a sale, two returns and a purchase that must each be refused, and checks that the refusal
 * names the goods in both languages. The rows of the table vary where the Arabic name comes from:
 * its own field, the description, or the English name when there is no other.
 */
import { expect, test } from 'vitest'
import { isolated } from '#common/unicode-text.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test.each([
  ['an Arabic name', { nameAr: 'شاي' }, 'شاي'],
  ['one inside its description', { description: 'AR: شاي | Supplier: Green Valley' }, 'شاي'],
  ['an English name alone', {}, 'Tea'],
])('a refusal names goods in its own language: %s', async (_, names, inArabic) => {
  const shop = await openTestShop({ staff: { owner: 'administrator', sami: 'cashier' } })
  await shop.signIn('owner')
  // Expiry tracking is what the last attempt below runs into: its purchase line has no date,
  // unlike the first purchase.
  const productId = await createProduct(shop, { name: 'Tea', ...names, trackExpiry: true, sellingPrice: 5 })
  const supplierId = await createSupplier(shop)
  const line = { productId, quantity: 2, unitPrice: 1 }
  const purchase = await buy(shop, supplierId, [{ ...line, expiresAt: '2099-01-01' }])
  const sale = await sell(shop, [{ productId }])
  const cashier = shop.openBrowser()
  await cashier.signIn('sami')
  await startShift(cashier)

  // The cashier offers 4 for goods priced at 5. The customer's return asks for more than the sale
  // has left to return, and the return to the supplier asks for both of the 2 bought, of which
  // some are already sold.
  for (const [attempt, en, ar] of [
    [
      () => sell(cashier, [{ productId, unitPrice: 4 }]),
      'Submitted price for Tea does not match',
      `سعر ${isolated(inArabic)} في الفاتورة`,
    ],
    [
      () => returnGoods(shop, sale, { [productId]: 2 }),
      'remaining quantity for Tea.',
      `المتبقية من ${isolated(inArabic)}.`,
    ],
    [
      () => returnToSupplier(shop, purchase, { [productId]: 2 }),
      'Insufficient stock to return Tea.',
      `لإرجاع ${isolated(inArabic)}.`,
    ],
    [() => buy(shop, supplierId, [line]), 'for this product (Tea).', `— ${isolated(inArabic)}.`],
  ] as const)
    await expect(attempt()).rejects.toMatchObject({
      message: expect.stringContaining(en),
      label: { en: expect.stringContaining(en), ar: expect.stringContaining(ar) },
    })
})
