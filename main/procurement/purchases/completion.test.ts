/*
 * Tests what happens when a purchase is completed: which input is refused, how tax and freight end
 * up in the cost of stock, and how credit limits, invoice numbers and document numbers behave.
 * Each test opens its own shop and buys through the same helper, mostly the shop's tea. Unless a
 * test says otherwise, that line costs 10.00 plus 1.50 VAT, and many limits below are set one
 * halala to either side of 11.50.
 */
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { SupplierProfile } from '#contract/suppliers.ts'
import { SYSTEM_USER } from '#main/access/index.ts'
import { createProduct } from '#main/testing/test-product.ts'
import {
  buy,
  createSupplier,
  REGISTERED_PROFILE,
  returnToSupplier,
  type TestPurchase,
  type TestPurchaseLine,
} from '#main/testing/test-purchase.ts'
import { fileOf, pdfOf } from '../test-files.ts'
import { numbersDrawn, openBuyingShop, writtenByBuying } from './test-buying.ts'

/**
 * One refused purchase, described only by what differs from a valid one. The message may be a
 * fragment, since it is matched as a substring.
 */
interface Refused {
  readonly when: string
  /** Changes to the profile of a registered Saudi supplier. */
  readonly profile?: Partial<SupplierProfile>
  /**
   * Laid over the valid tea line, so an explicit undefined removes a value that the helper would
   * otherwise supply.
   */
  readonly line?: Partial<TestPurchaseLine>
  readonly fields?: TestPurchase
  readonly message: string
  /**
   * VALIDATION_FAILED is expected when this is left out.
   */
  readonly code?: string
  /** Refused in the document's transaction, after its number was drawn. */
  readonly leavesGap?: true
}

/**
 * These refusals come after the number was drawn. The rollback removes the document but doesn't
 * give the number back.
 */
const NOT_RECOVERABLE = { message: 'لخصم الضريبة المحلية', leavesGap: true } as const
const BAD_DATES = { message: 'تواريخ فاتورة المشتريات غير صحيحة.', leavesGap: true } as const
/**
 * A recovery rate above zero is a claim to get VAT back, which is what these cases refuse.
 */
const CLAIM = { vatRecoveryBps: 100 }

// Several cases carry a second mistake, so the expected message also fixes the order of the
// checks: attachments before the supplier, the supplier before products, the rate for additional
// VAT before that of a line, a line's rate before its batch date, and the batch date before the
// payments. Payments of 10.00 and 1.51 come to 11.51, one halala above the total, and a credit
// limit of 11.49 is one halala short of it.
test.for<Refused>([
  {
    when: 'a file lies about its type',
    fields: { attachments: [pdfOf(), fileOf('image/png', 'GIF89a')], supplierId: 'nobody' },
    message: 'محتوى المرفق لا يطابق نوعه',
  },
  {
    when: 'the supplier is unknown',
    fields: { supplierId: 'nobody' },
    line: { productId: 'nothing' },
    code: 'AUTH_NOT_FOUND',
    message: 'The selected supplier was not found.',
  },
  {
    when: 'no supplier has exactly that name',
    fields: { supplierId: undefined, supplierName: 'green valley' },
    message: 'أنشئ بطاقة المورد أولًا',
  },
  {
    when: 'a product is unknown',
    line: { productId: 'nothing' },
    code: 'AUTH_NOT_FOUND',
    message: 'One or more products are unavailable.',
  },
  {
    when: 'a line names an option',
    line: { modifiers: [{ optionId: 'milk', quantity: 1 }] },
    message: procurementMessages.purchaseWithOptions.en,
  },
  {
    when: 'it is too large to be summed',
    line: { quantity: 10_000, unitPrice: 999_999_999.99 },
    message: failureMessages.amountTooLarge.en,
  },
  {
    when: 'the additional VAT has no recovery rate',
    fields: { additionalTax: 1 },
    line: { vatRecoveryBps: undefined },
    message: 'حدد أهلية ضريبة التكاليف الإضافية.',
  },
  {
    when: 'a taxed line has no recovery rate',
    line: { vatRecoveryBps: undefined, expiresAt: 'soon' },
    message: 'حدد أهلية استرداد ضريبة المدخلات',
  },
  {
    when: 'a batch date is invalid',
    line: { expiresAt: '2027-02-30' },
    fields: { payments: [{ method: 'cash', amount: 99 }] },
    message: 'Invalid expiry date (Tea).',
  },
  {
    when: 'a halala too much is paid',
    fields: {
      payments: [
        { method: 'cash', amount: 10 },
        { method: 'card', amount: 1.51 },
      ],
    },
    message: 'Payment amount exceeds the purchase total.',
  },
  {
    when: 'an unregistered supplier charges VAT on the freight',
    profile: { vatStatus: 'unregistered' },
    fields: { additionalTax: 1, additionalVatRecoveryBps: 0 },
    message: 'لا تسجل ضريبة على فاتورة مورد غير مسجل.',
    leavesGap: true,
  },
  {
    when: 'VAT of unknown status is claimed',
    profile: { vatStatus: 'unknown' },
    line: CLAIM,
    ...NOT_RECOVERABLE,
  },
  { when: 'foreign VAT is claimed', profile: { country: 'AE' }, line: CLAIM, ...NOT_RECOVERABLE },
  {
    when: "additional VAT is claimed without the supplier's invoice number",
    fields: { supplierInvoiceNumber: ' ', additionalTax: 1, additionalVatRecoveryBps: 10_000 },
    ...NOT_RECOVERABLE,
  },
  {
    when: 'it passes the credit limit by a halala',
    profile: { creditLimit: 11.49 },
    message: 'تجاوزت الفاتورة الحد الائتماني للمورد.',
    leavesGap: true,
  },
  {
    when: 'it is due before its date',
    fields: { invoiceDate: '2027-03-01T09:00:30Z', dueAt: '2027-03-01T09:00Z' },
    ...BAD_DATES,
  },
  {
    when: 'its due days end after the year 9999',
    profile: { dueDays: 30 },
    fields: { invoiceDate: '9999-12-31T00:00:00Z' },
    ...BAD_DATES,
  },
])('a purchase is refused, and nothing of it stays, when $when', async refused => {
  const shop = await openBuyingShop()
  const supplierId = await createSupplier(shop, { profile: { ...REGISTERED_PROFILE, ...refused.profile } })
  // Taken after the supplier is created, so that only traces of the refused purchase can make a
  // difference.
  const before = writtenByBuying(shop.db)
  // The valid purchase has an invoice number and an attachment, so a case fails for its own reason
  // and leftover attachments would be noticed too.
  const fields = { supplierInvoiceNumber: 'GV-1', attachments: [pdfOf()], ...refused.fields }
  await expect(
    buy(shop, supplierId, [{ productId: shop.tea, ...refused.line }], fields),
  ).rejects.toMatchObject({
    code: refused.code ?? 'VALIDATION_FAILED',
    message: expect.stringContaining(refused.message),
  })
  expect(writtenByBuying(shop.db)).toEqual(before)
  // Early refusals draw no number; those inside the transaction use up exactly one.
  expect(numbersDrawn(shop.db)).toBe(refused.leavesGap ? 1 : 0)
})

test('an unregistered supplier charges no VAT, whatever the line says', async () => {
  const shop = await openBuyingShop()
  const farm = await createSupplier(shop, { profile: { vatStatus: 'unregistered' } })
  // From a registered supplier the missing recovery rate would be refused. Here the line's tax
  // category is overruled, so no rate is needed and the cost stays at the net 10.
  const line = { productId: shop.tea, taxCategory: 'S', vatRecoveryBps: undefined } as const
  expect(await buy(shop, farm, [line])).toMatchObject({
    tax: 0,
    total: 10,
    dueAt: null,
    lines: [{ taxRate: 0, vatRecoveryBps: 0, inventoryCost: 10 }],
  })
})

// The expected costs are each line's net plus its share of the freight, and the shares add up to
// exactly 1.00. They match running totals rounded to the halala: for equal nets 33, 67 and 100
// give shares of 33, 34 and 33. Free goods get no share while another line has a price; if all are
// free, quantities 1, 2 and 5 of 8 give 13, 25 and 62.
test.for([
  { by: 'equal nets', prices: [1, 1, 1], quantities: [1, 1, 1], costs: [1.33, 1.34, 1.33] },
  { by: 'nets, past a free line', prices: [1, 0, 3], quantities: [1, 9, 1], costs: [1.25, 0, 3.75] },
  {
    by: 'quantities, where all is free',
    prices: [0, 0, 0],
    quantities: [1, 2, 5],
    costs: [0.13, 0.25, 0.62],
  },
])('a riyal of freight is spread by $by', async ({ prices, quantities, costs }) => {
  const shop = await openBuyingShop()
  const lines = prices.map((unitPrice, index) => {
    // With this category no tax enters the cost, which leaves net and freight alone.
    return { productId: shop.tea, unitPrice, quantity: quantities[index], taxCategory: 'Z' } as const
  })
  const purchase = await buy(shop, shop.supplierId, lines, { additionalCost: 1 })
  expect(purchase.lines.map(line => line.inventoryCost)).toEqual(costs)
})

// The limit applies to the old balance plus the unpaid part of the new purchase. A purchase that
// leaves nothing unpaid passes even when the balance is already over the limit.
test('the credit limit counts the balance, and lets through what is paid in full', async () => {
  const shop = await openBuyingShop()
  const supplierId = await createSupplier(shop, { profile: { creditLimit: 20 } })
  const buyFor = (amount: number) =>
    buy(shop, supplierId, [{ productId: shop.tea }], { payments: [{ method: 'cash', amount }] })
  // Leaves 11.50 owing, which the next two attempts build on.
  await buyFor(0)
  // 11.50 owed plus 8.51 unpaid is 20.01, one halala over the limit.
  await expect(buyFor(2.99)).rejects.toThrow('الحد الائتماني')
  // 11.50 plus 8.50 is exactly 20.00, so reaching the limit is allowed.
  await buyFor(3)

  // The supplier now owes nothing less than before: the balance of 20 stands far above the new
  // limit of 0, so even one unpaid halala is refused.
  await shop.request('suppliers:update', { supplierId, name: 'Green Valley', profile: { creditLimit: 0 } })
  await expect(buyFor(11.49)).rejects.toThrow('الحد الائتماني')
  expect(await buyFor(11.5)).toMatchObject({ balanceDue: 0, supplierSnapshot: { balance: 20 } })
})

test("a supplier's invoice is recorded once, unless it was returned whole; another supplier may use its number", async () => {
  const shop = await openBuyingShop()
  const { tea, supplierId } = shop
  // Three units on two lines of the same product, so that the purchase can be returned in parts.
  const buyFrom = (supplierId: string, supplierInvoiceNumber = 'I-1') =>
    buy(shop, supplierId, [{ productId: tea, quantity: 2 }, { productId: tea }], { supplierInvoiceNumber })
  // The number is compared without regard to letter case, and an Arabic digit counts the same as a
  // Western one.
  async function expectTaken() {
    for (const spelling of ['I-1', 'i-1', 'I-١'])
      await expect(buyFrom(supplierId, spelling)).rejects.toThrow('رقم فاتورة المورد مسجل مسبقًا لهذا المورد.')
  }
  const mistyped = await buyFrom(supplierId)
  await expectTaken()
  await buyFrom(await createSupplier(shop))

  // One of the three units is still kept, so the number stays taken.
  await returnToSupplier(shop, mistyped, { [tea]: 2 })
  await expectTaken()
  // The two returns together cover all three units, which frees the number for a corrected
  // purchase. That one then holds it again.
  await returnToSupplier(shop, mistyped, { [tea]: 1 })
  await buyFrom(supplierId)
  await expectTaken()
})

test('only an active supplier, by id or by name, delivers only active products', async () => {
  const shop = await openBuyingShop()
  const { supplierId, request } = shop
  const lines = [{ productId: shop.tea }]
  // Spaces around the name are ignored, though its letter case counts, as the refused "green
  // valley" above shows.
  const byName = { supplierId: undefined, supplierName: ' Green Valley ' }
  expect((await buy(shop, supplierId, lines, byName)).supplier.id).toBe(supplierId)

  const withdrawn = await createProduct(shop)
  await request('products:disable', withdrawn)
  // One withdrawn product refuses the whole purchase, although the tea beside it is still active.
  await expect(buy(shop, supplierId, [...lines, { productId: withdrawn }])).rejects.toThrow('are unavailable')
  await request('suppliers:disable', supplierId)
  await expect(buy(shop, supplierId, lines)).rejects.toThrow('The selected supplier was not found.')
  // A disabled supplier isn't found by name either, and the message is then the one for a missing
  // supplier card.
  await expect(buy(shop, supplierId, lines, byName)).rejects.toThrow('أنشئ بطاقة المورد')
})

test('before anybody has an account nothing is bought or returned, and no number is drawn', async () => {
  // Without staff the system user is the one signed in, and it may not stand as the buyer on a
  // document.
  const shop = await openBuyingShop({ staff: {} })
  expect(shop.access.authorization.getAuthenticatedUser()?.id).toBe(SYSTEM_USER.id)
  const refusal = { code: 'VALIDATION_FAILED', message: procurementMessages.purchaseWithoutUser.en }
  await expect(buy(shop, shop.supplierId, [{ productId: shop.tea }])).rejects.toMatchObject(refusal)
  // No purchase has this id, so the refusal shows that the user is checked before the purchase is
  // looked up.
  await expect(returnToSupplier(shop, { id: 'any' }, { [shop.tea]: 1 })).rejects.toMatchObject(refusal)
  expect(numbersDrawn(shop.db)).toBe(0)
})

test('the prefix of the settings numbers purchases; returns keep theirs and share the counter', async () => {
  const shop = await openBuyingShop()
  await shop.request('settings:update-invoice', { salePrefix: 'INV', purchasePrefix: 'buy' })
  const purchase = await buy(shop, shop.supplierId, [{ productId: shop.tea }])
  const returned = await returnToSupplier(shop, purchase, { [shop.tea]: 1 })
  // The typed prefix is put in capitals. The return takes number 2 because it draws from the same
  // counter as the purchase before it.
  expect([purchase.invoiceNumber, returned.invoiceNumber]).toEqual(['BUY-000001', 'PUR-RET-000002'])
})
