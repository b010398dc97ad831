/*
 * Checks what a purchase input turns into and which inputs are refused. One test compares a whole
 * parsed line; the table changes one valid purchase at a time and looks at the first breach.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { completePurchaseInputSchema } from './purchases.ts'

const purchase = { supplierId: 's1', lines: [{ productId: 'tea', quantity: 1, unitPrice: 4 }] }

test('a line is a cart line with a batch and a share of recoverable VAT', () => {
  const line = {
    ...purchase.lines[0],
    taxCategory: 'Z',
    vatRecoveryBps: 10_000,
    producedAt: ' 2026-02-30 ',
    expiresAt: null,
    batchNumber: ' B7 ',
    total: 4,
  }
  // `total` isn't a field of the line schema, so it is dropped rather than refused, and the
  // defaults appear although nobody sent them.
  expect(completePurchaseInputSchema.parse({ ...purchase, lines: [line] })).toEqual({
    supplierId: 's1',
    lines: [
      {
        productId: 'tea',
        quantity: 1,
        unitPrice: 4,
        discount: 0,
        modifiers: [],
        taxCategory: 'Z',
        vatRecoveryBps: 10_000,
        // the schema lets an impossible date pass; `checkBatchDates` refuses it
        producedAt: '2026-02-30',
        expiresAt: null,
        batchNumber: 'B7',
      },
    ],
    purchaseDiscount: 0,
    payments: [],
  })
})

// An explicit `undefined` overrides the supplier of the base purchase when spread. A name of
// blanks is trimmed to nothing and reported at its own field.
test.each([
  [{ supplierId: undefined }, /^supplierId: Select or enter a supplier\.$/],
  [{ supplierId: undefined, supplierName: '  ' }, /^supplierName: A text is missing/],
  [{ supplierId: undefined, supplierName: ' Tea House ' }, undefined],
  [{ requestKey: 'once' }, /^requestKey: /],
  [{ requestKey: '0192d3a4-5b6c-7d8e-9fa0-b1c2d3e4f506' }, undefined],
  [{ additionalVatRecoveryBps: 12.5 }, /^additionalVatRecoveryBps: /],
])('a purchase with %j', (change, breach) => {
  const found = firstBreach(completePurchaseInputSchema, { ...purchase, ...change })
  if (breach) expect(found).toMatch(breach)
  else expect(found).toBeUndefined()
})
