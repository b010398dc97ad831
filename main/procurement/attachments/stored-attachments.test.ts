/*
 * Tests attachments through the shop's own requests, from the refusal of a bad file to the reading
 * of a stored one. Purchases and supplier cards both carry files, and the tests check that the two
 * kinds stay apart in what they count towards and in who may open them.
 */
import { expect, test } from 'vitest'
import { allRows } from '#main/testing/all-rows.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, purchaseInput } from '#main/testing/test-purchase.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { fileOf, PNG, pdfOf } from '../test-files.ts'

test.each([
  ['lies about its type', fileOf('application/pdf', PNG), 'محتوى المرفق لا يطابق نوعه'],
  ['is too large', pdfOf(5 * 1024 * 1024 + 1), 'يجب ألا يتجاوز المرفق 5 ميجابايت.'],
  ['carries a document type', fileOf('text/xml', '<!DOCTYPE a SYSTEM "b"><a/>'), 'XML غير مسموح'],
])('a file that %s is refused, and nothing of its purchase or card stays', async (_, file, message) => {
  const shop = await openTestShop()
  const supplierId = await createSupplier(shop)
  const productId = await createProduct(shop)
  // The good file stands before the bad one, so a version that stored files one by one would leave
  // a row behind.
  const attachments = [pdfOf(), file]
  const card = { name: 'New', productIds: [productId], attachments }
  const payments = [{ method: 'cash' as const, amount: 1 }]

  // Taken once for all three requests: none of them may change any table, be it the purchase, the
  // card or the files.
  const before = allRows(shop.db)
  for (const [channel, payload] of [
    ['purchases:complete', purchaseInput(supplierId, [{ productId }], { payments, attachments })],
    ['suppliers:create', card],
    ['suppliers:update', { supplierId, ...card }],
  ] as const)
    await expect(shop.request(channel, payload), channel).rejects.toThrow(message)
  expect(allRows(shop.db)).toEqual(before)
})

test("a card's files only grow, up to ten, also when two updates come together", async () => {
  const shop = await openTestShop()
  // The names run from "0.pdf" upwards, so their first characters show below which files were kept
  // and in what order.
  const files = (count: number) => Array.from({ length: count }, (_, index) => pdfOf(8, `${index}.pdf`))
  const supplierId = await createSupplier(shop, { attachments: files(8) })
  // a purchase's files don't count for the card
  await buy(shop, supplierId, [{ productId: await createProduct(shop) }], { attachments: files(10) })
  // Each update alone would fit, as 8 and 2 make 10; both together would make 12.
  const add = (name: string) => shop.request('suppliers:update', { supplierId, name, attachments: files(2) })

  // Both start before either has finished, so the limit has to hold against what the other has
  // stored meanwhile.
  expect(await Promise.allSettled([add('First'), add('Second')])).toMatchObject([
    { status: 'fulfilled' },
    { reason: { code: 'VALIDATION_FAILED', message: 'الحد الأقصى عشرة مرفقات للمورد.' } },
  ])
  const { name, attachments } = await shop.request('suppliers:get', supplierId)
  // The eight first files are followed by the two of the first update. The name is still "First",
  // so the refused update changed nothing else on the card either.
  expect([name, attachments?.map(file => file.fileName[0]).join('')]).toEqual(['First', '0123456701'])
})

test.each(['suppliers.read', 'purchases.read'] as const)(
  '"%s" opens only the files of its own kind',
  async key => {
    const shop = await openTestShop()
    const [licence, invoice] = [fileOf('image/png', PNG, 'licence.png'), pdfOf()]
    const supplier = await shop.request('suppliers:create', { name: 'A', attachments: [licence] })
    const productId = await createProduct(shop)
    const purchase = await buy(shop, supplier.id, [{ productId }], { attachments: [invoice] })
    // Signs in with this one permission only after the files exist, since creating them needs
    // others.
    await signInWith(shop, key)

    const ids = [supplier.attachments?.[0]?.id, purchase.attachments?.[0]?.id, 'nothing']
    // A refusal becomes its code, so that answers and refusals can be compared in one list. The
    // unknown id gives "not found" with either permission, because the owner that decides which
    // one is needed comes from the row.
    const answers = ids.map(id => shop.request('purchases:attachment', id).catch(({ code }) => code))
    expect(await Promise.all(answers)).toEqual([
      key === 'suppliers.read' ? licence : 'AUTH_FORBIDDEN',
      key === 'purchases.read' ? invoice : 'AUTH_FORBIDDEN',
      'AUTH_NOT_FOUND',
    ])
  },
)
