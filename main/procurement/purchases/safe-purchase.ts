/*
 * Turns a loaded purchase record into the summary that callers receive. Amounts stored in cents
 * become decimals and rates in basis points are converted, while the paid and due amounts come
 * from the settlement and not from the document's own row. How much of each product can still go
 * back is worked out once from the lines and the returns, then handed to every line.
 */
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import type { PurchaseLineSummary, SafePurchaseSummary } from '#contract/purchases.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import { mapSupplierPayment } from '../suppliers/supplier-payments.ts'
import { readSupplierSnapshot } from '../suppliers/supplier-record.ts'
import type { PurchaseLine, PurchaseRecord } from './purchase-record.ts'

/** All but the number of its journal entry, which belongs to the ledger. */
export function mapSafePurchase(
  purchase: PurchaseRecord,
): WholeAnswer<Omit<SafePurchaseSummary, 'accountingEntryNumber'>> {
  const returnable = returnableQuantities(purchase)
  return {
    id: purchase.id,
    invoiceNumber: purchase.invoiceNumber,
    status: purchase.status,
    kind: purchase.kind,
    originalPurchaseId: purchase.originalPurchaseId,
    supplier: { id: purchase.supplier.id, name: purchase.supplier.name },
    supplierSnapshot: readSupplierSnapshot(purchase.supplierSnapshotJson),
    actor: purchase.actor,
    supplierInvoiceNumber: purchase.supplierInvoiceNumber,
    invoiceDate: purchase.invoiceDate,
    receivedAt: purchase.receivedAt,
    dueAt: purchase.dueAt,
    branchName: purchase.branchName,
    warehouseName: purchase.warehouseName,
    returnReason: purchase.returnReason,
    supplierCreditNoteNumber: purchase.supplierCreditNoteNumber,
    additionalCost: fromCents(purchase.additionalCostCents),
    additionalTax: fromCents(purchase.additionalTaxCents),
    additionalRecoverableTax: fromCents(purchase.additionalRecoverableTaxCents),
    subtotal: fromCents(purchase.subtotalCents),
    discount: fromCents(purchase.discountCents),
    tax: fromCents(purchase.taxCents),
    total: fromCents(purchase.totalCents),
    amountPaid: fromCents(purchase.settlement.paidCents),
    balanceDue: fromCents(purchase.settlement.dueCents),
    notes: purchase.notes,
    lines: purchase.lines.map(line => mapLine(line, returnable.get(line.productId) ?? 0)),
    payments: purchase.payments.map(mapSupplierPayment),
    attachments: [...purchase.attachments],
    createdAt: purchase.createdAt,
    completedAt: purchase.completedAt,
  }
}

/** By product, not by line: a return names only the product. */
function returnableQuantities({ lines, returns }: PurchaseRecord): Map<string, number> {
  const left = new Map<string, number>()
  // Never goes below zero, so returns above the bought quantity would show as 0.
  const add = (productId: string, quantity: number) =>
    left.set(productId, Math.max(0, (left.get(productId) ?? 0) + quantity))
  // Purchased quantities have to be added before the returns are taken off. With 1 and 2 bought
  // and 2 returned, this order leaves 1; the other way round, the return would be cut to 0 first
  // and 3 would remain.
  for (const line of lines) add(line.productId, line.quantity)
  for (const line of returns.flat()) add(line.productId, -line.quantity)
  return left
}

/**
 * `returnableQuantity` belongs to the product, so two lines of one product carry the same number,
 * and adding them up would count it twice. The recovery fields and the inventory cost are left
 * undefined when nothing was recorded, which keeps them apart from a recorded 0.
 */
const mapLine = (line: PurchaseLine, returnableQuantity: number): WholeAnswer<PurchaseLineSummary> => ({
  id: line.id,
  productId: line.productId,
  productSku: line.productSku,
  productBarcode: line.productBarcode,
  productName: line.productName,
  unitName: line.unitName,
  quantity: line.quantity,
  returnableQuantity,
  unitPrice: fromCents(line.unitPriceCents),
  discount: fromCents(line.discountCents),
  taxRate: fromBasisPoints(line.taxRateBps),
  tax: fromCents(line.taxCents),
  lineTotal: fromCents(line.lineTotalCents),
  producedAt: line.producedAt,
  expiresAt: line.expiresAt,
  batchNumber: line.batchNumber,
  vatRecoveryBps: line.vatRecoveryBps ?? undefined,
  recoverableTax: line.recoverableTaxCents === null ? undefined : fromCents(line.recoverableTaxCents),
  inventoryCost: line.inventoryCostCents === null ? undefined : fromCents(line.inventoryCostCents),
})
