/*
 * Checks that a request sent twice writes one document, and that a key can't be reused for other
 * data. The first test pins the exact text that is hashed; the others go through a test shop and
 * compare what the database holds before and after.
 */
import { hash, randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { buy, returnToSupplier } from '#main/testing/test-purchase.ts'
import { pdfOf } from '../test-files.ts'
import { requestFingerprint } from './request-replay.ts'
import { numbersDrawn, openBuyingShop, writtenByBuying } from './test-buying.ts'

test('the fingerprint is that of the sorted fields, with nulls, without the key and absent values', async () => {
  // `b` must come before `C`: the sorting is alphabetical, while plain string order would put the
  // capital first. Array items keep their places.
  const request = {
    notes: null,
    requestKey: 'k',
    lines: [{ b: 1, a: undefined, C: 'شاي' }, 2],
    dueAt: undefined,
  }
  expect(await requestFingerprint(request)).toBe(
    hash('sha256', '{"lines":[{"b":1,"C":"شاي"},2],"notes":null}', 'hex'),
  )
})

test('a request sent again answers its document as it is now; its key is refused with other data', async () => {
  const shop = await openBuyingShop()
  const { db, tea, supplierId } = shop
  const lines = [{ productId: tea, quantity: 3 }]
  const bought = { requestKey: randomUUID(), supplierInvoiceNumber: 'GV-1' }
  const sentBack = { requestKey: randomUUID() }
  const purchase = await buy(shop, supplierId, lines, bought)
  const returned = await returnToSupplier(shop, purchase, { [tea]: 2 }, sentBack)
  // The replay is answered before `#buy` resolves the supplier, so disabling the supplier must not
  // matter.
  await shop.request('suppliers:disable', supplierId)
  const before = writtenByBuying(db)

  // The discount of 0 was left out the first time, and must not change the fingerprint. Of 3 units
  // 2 went back, so 1 is returnable and 11.5 is due.
  expect(await buy(shop, supplierId, lines, { purchaseDiscount: 0, ...bought })).toMatchObject({
    id: purchase.id,
    balanceDue: 11.5,
    lines: [{ returnableQuantity: 1 }],
  })
  expect(numbersDrawn(db)).toBe(2)
  expect(await returnToSupplier(shop, purchase, { [tea]: 2 }, sentBack)).toEqual(returned)

  const forPurchase = 'مفتاح الاعتماد مستخدم لبيانات مختلفة.'
  const forReturn = 'مفتاح المرتجع مستخدم لبيانات مختلفة.'
  await expect(buy(shop, supplierId, lines, { ...bought, notes: 'Late' })).rejects.toThrow(forPurchase)
  // Purchases and returns share their keys. The message follows the kind being sent, not the kind
  // that holds the key.
  await expect(buy(shop, supplierId, lines, sentBack)).rejects.toThrow(forPurchase)
  await expect(returnToSupplier(shop, purchase, { [tea]: 1 }, sentBack)).rejects.toThrow(forReturn)
  await expect(returnToSupplier(shop, purchase, { [tea]: 1 }, bought)).rejects.toThrow(forReturn)
  expect(writtenByBuying(db)).toEqual(before)
})

test('sent twice at once while its files are checked, a purchase is one; without a key it is two', async () => {
  const shop = await openBuyingShop()
  const send = (requestKey?: string) =>
    buy(shop, shop.supplierId, [{ productId: shop.tea }], { requestKey, attachments: [pdfOf(), pdfOf()] })
  const key = randomUUID()
  // Both pass the first check before either has written. The second check, after the files, lets
  // the later one find the other's document.
  const [first, second] = await Promise.all([send(key), send(key)])
  expect(second).toEqual(first)
  expect(writtenByBuying(shop.db)).toMatchObject({ documents: 1, files: 2, onHand: 1 })
  // Without a key nothing is looked up, so 1 document becomes 3.
  await Promise.all([send(), send()])
  expect([writtenByBuying(shop.db).documents, numbersDrawn(shop.db)]).toEqual([3, 3])
})
