/*
 * Checks that a typed draft becomes the purchase that the user was shown. The tests build a draft
 * with half-typed numbers, send it to a test shop through `requestOf` and compare the stored
 * purchase with `totalsOf`, which works from the same draft. Others check sending under the same
 * key, what the next form takes over, and drafts that can't be totalled.
 */
import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { emptyDraft, nextDraft, type PurchaseDraft, withProduct } from './purchase-draft.ts'
import { requestOf, totalsOf } from './purchase-request.ts'
import { draftLine } from './test-draft.ts'

/** Three taxed and zero-rated lines with awkward prices, a discount, extra costs and two payments. */
async function typedInvoice(profile: object, entries: Partial<PurchaseDraft> = {}) {
  const shop = await openTestShop()
  const supplier = await shop.request('suppliers:create', { name: 'Green Valley', profile })
  await createProduct(shop, { name: 'A tea' })
  await createProduct(shop, { name: 'B medicine', taxCategory: 'Z' })
  await createProduct(shop, { name: 'C cups' })
  // Paired with the products by position, so the list must return them as A, B, C. The empty
  // quantity counts as 1, and "33.33" percent becomes 3333 basis points.
  const typed = [
    { quantity: '7', unitPrice: '3.33', recovery: '100', batchNumber: ' L-1 ', expiresAt: '2031-01-31' },
    { quantity: '', unitPrice: '19.99' },
    { quantity: '13', unitPrice: '.07', recovery: '33.33' },
  ]
  const { items } = await shop.request('products:list', {})
  const draft: PurchaseDraft = {
    ...emptyDraft('2026-03-01'),
    supplierId: supplier.id,
    supplierInvoiceNumber: 'GV-1',
    lines: items.map((product, index) =>
      draftLine({ product: { ...product, offeredPrice: 0 }, ...typed[index] }),
    ),
    purchaseDiscount: '1.01',
    additionalCost: '5.',
    earlierPayments: [{ method: 'card', amount: 10 }],
    paymentAmount: '2.5',
    ...entries,
  }
  return { shop, supplier, draft }
}

// The lines come to 23.31 + 19.99 + 0.91 = 44.21. Less the discount of 1.01 and plus the extra
// cost of 5 that is 48.20, the total without VAT. The registered supplier adds 3.55 on the lines
// and 0.75 on the extra cost, which gives 52.50; `taxCents` holds only the 3.55.
test.each([
  ['a registered', REGISTERED_PROFILE, { additionalTax: '0.75', additionalRecovery: '50' }, 3.55, 52.5],
  ['an unregistered', { vatStatus: 'unregistered' }, {}, 0, 48.2],
])('the totals shown for %s supplier are the ones stored', async (_, profile, entries, lineTax, total) => {
  const { shop, supplier, draft } = await typedInvoice(profile, entries)
  const { purchase } = await shop.request('purchases:complete', requestOf(draft, crypto.randomUUID()))
  const shown = totalsOf(draft, supplier.profile)
  expect(
    [shown?.subtotalCents, shown?.taxCents, shown?.totalCents].map(cents => fromCents(cents ?? 0)),
  ).toEqual([44.21, lineTax, total])
  // The amount paid is the earlier card payment of 10 and the 2.5 still in the payment fields.
  expect(purchase).toMatchObject({ subtotal: 44.21, discount: 1.01, total, amountPaid: 12.5 })
  expect(purchase.lines).toMatchObject([
    { quantity: 7, vatRecoveryBps: 10_000, batchNumber: 'L-1' },
    { quantity: 1, tax: 0, expiresAt: null, batchNumber: null },
    { quantity: 13, vatRecoveryBps: 3333 },
  ])
})

test('a form sent again under its key is one purchase, also with its dates emptied', async () => {
  const { shop, draft } = await typedInvoice(REGISTERED_PROFILE, { invoiceDate: '', receivedAt: '' })
  const key = crypto.randomUUID()
  // The request is built anew each time, so `requestOf` has to give the same content for the same
  // draft, even where the dates are empty. Other content under a used key is refused, not recorded
  // as a second purchase.
  const send = async (draft: PurchaseDraft) =>
    (await shop.request('purchases:complete', requestOf(draft, key))).purchase.id
  const first = await send(draft)
  expect(await send(draft)).toBe(first)
  await expect(send({ ...draft, notes: 'Changed' })).rejects.toThrow(procurementMessages.purchaseKeyReused.ar)
})

test('the next form keeps the days, the place and the way of paying, and nothing else', async () => {
  const kept = {
    receivedAt: '2026-03-02',
    branchName: 'Olaya',
    warehouseName: 'Cold',
    paymentMethod: 'transfer',
  } as const
  const { draft } = await typedInvoice({}, { ...kept, dueAt: '2026-04-01', notes: 'Back door' })
  // The invoice date is the 1st, from `typedInvoice`, while the day of receipt is the 2nd: the two
  // are carried over separately.
  expect(nextDraft(draft)).toEqual({ ...emptyDraft('2026-03-01'), ...kept })
})

test('a product added again gets one unit more, at the price that was typed', () => {
  const line = draftLine({ quantity: '4', unitPrice: '9.5' })
  expect(withProduct([line], line.product)).toEqual([{ ...line, quantity: '5' }])
})

// A fraction, a negative number and numbers too large to be exact can all stand in a field while
// somebody types. `totalsOf` has to answer `undefined` for them instead of throwing, here also
// without a supplier's profile.
test.each([
  { quantity: '1.5' },
  { quantity: '-2' },
  { unitPrice: '9'.repeat(20) },
  { quantity: '9'.repeat(20) },
])('a line of %j has no totals, and breaks nothing', typed =>
  expect(totalsOf({ ...emptyDraft(''), lines: [draftLine(typed)] }, undefined)).toBeUndefined(),
)
