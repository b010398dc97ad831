import { toBasisPoints, toCents } from '#common/decimal.ts'
import { calculatePurchaseTotals, type PurchaseTotals } from '#common/purchase-totals.ts'
import type { SupplierProfile } from '#contract/suppliers.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { momentOf } from '#renderer/ui/moment-of.ts'
import { type PurchaseDraft, paymentsOf, quantityOf, recoveryBpsOf } from './purchase-draft.ts'

const amountsOf = (draft: PurchaseDraft) => ({
  lines: draft.lines.map(line => ({
    productId: line.product.id,
    quantity: quantityOf(line),
    unitPrice: parseDecimalInput(line.unitPrice),
    vatRecoveryBps: recoveryBpsOf(line.recovery),
    producedAt: line.producedAt || null,
    expiresAt: line.expiresAt || null,
    batchNumber: line.batchNumber.trim() || null,
  })),
  purchaseDiscount: parseDecimalInput(draft.purchaseDiscount),
  additionalCost: parseDecimalInput(draft.additionalCost),
  additionalTax: parseDecimalInput(draft.additionalTax),
})

/** Noon, so that the day is the same in the time zones around the shop's. */
const noonOf = (day: string): string | undefined => (day ? momentOf(day, '12:00:00') : undefined)

/** It never reads the clock: the service knows a retry by its being the same request. */
export const requestOf = (draft: PurchaseDraft, requestKey: string) => ({
  ...amountsOf(draft),
  requestKey,
  supplierId: draft.supplierId,
  supplierInvoiceNumber: draft.supplierInvoiceNumber,
  invoiceDate: noonOf(draft.invoiceDate),
  receivedAt: noonOf(draft.receivedAt),
  dueAt: noonOf(draft.dueAt) ?? null,
  branchName: draft.branchName,
  warehouseName: draft.warehouseName,
  additionalVatRecoveryBps: recoveryBpsOf(draft.additionalRecovery),
  attachments: draft.attachments,
  payments: paymentsOf(draft),
  notes: draft.notes.trim() || null,
})

/** What the service will make of the request; undefined while a number in it can't be priced. */
export function totalsOf(
  draft: PurchaseDraft,
  supplier: SupplierProfile | undefined,
): PurchaseTotals | undefined {
  const amounts = amountsOf(draft)
  if (!amounts.lines.every(({ quantity }) => Number.isInteger(quantity) && quantity > 0)) return undefined
  const products = draft.lines.map(({ product }) => ({
    ...product,
    sellingPriceCents: toCents(product.offeredPrice),
    taxRateBps: toBasisPoints(product.taxRate),
  }))
  try {
    return calculatePurchaseTotals(amounts, products, supplier)
  } catch (failure) {
    if (failure instanceof RangeError) return undefined // too large to be counted exactly
    throw failure
  }
}
