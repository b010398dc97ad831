import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { entriesOf } from '../test-books.ts'

test('every document of a day has its entry', async () => {
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop, { purchasePrice: 6, sellingPrice: 11.5, initialStock: 10 })
  await request('accounting:enable', { openingCash: 100, openingBank: 0 })
  const shiftId = await startShift(shop)
  const sale = await sell(shop, [{ productId: tea, quantity: 2 }], { payments: [{ method: 'cash', amount: 50 }] })
  await returnGoods(shop, sale, { [tea]: 1 })
  const supplierId = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  const purchase = await buy(shop, supplierId, [{ productId: tea, vatRecoveryBps: 10_000 }], {
    supplierInvoiceNumber: 'GV-1',
    payments: [{ method: 'transfer', amount: 5 }],
  })
  await returnToSupplier(shop, purchase, { [tea]: 1 })
  await request('shifts:end', { shiftId, actualCash: 10 })
  console.log(await request('accounting:reconcile'))
  console.log(JSON.stringify(entriesOf(shop.db), null, 1))
  console.log(await request('accounting:status'), await request('accounting:failures'))
})
