/*
 * Stores a purchase that is already priced and numbered, and carries its effects into the stock,
 * the supplier's balance and the change record. The terms are checked first; then the purchase row
 * goes in, followed by its lines, payments and files, which carry its id. The line writer hands
 * back receipt lines, and these feed the stock. The writes share one `tx`, so a throw at any step
 * has to end in a rollback by the caller.
 */
import { toCents } from '#common/decimal.ts'
import { roundRatio } from '#common/round-ratio.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CompletePurchaseInput } from '#contract/purchases.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { recordChange } from '#main/access/index.ts'
import { type PurchaseReceiptLine, receivePurchaseLinesTx } from '#main/inventory/index.ts'
import { insertRow, isoNow, newId, type Tx } from '#main/runtime/index.ts'
import type { AttachmentRecord } from '../attachments/attachment-records.ts'
import { storeAttachments } from '../attachments/stored-attachments.ts'
import { changeSupplierBalance } from '../suppliers/supplier-record.ts'
import { purchaseLineItems, purchases, supplierPayments } from '../tables.ts'
import type { BoughtLine, PricedPurchase } from './price-purchase.ts'
import type { RequestIdentity } from './request-replay.ts'
import { assertSupplierTerms, purchaseDates } from './supplier-terms.ts'

interface NewPurchase {
  readonly input: CompletePurchaseInput
  readonly identity: RequestIdentity
  readonly actor: AuthenticatedUser
  readonly invoiceNumber: string
  readonly supplier: SafeSupplierSummary
  readonly priced: PricedPurchase
  readonly files: readonly AttachmentRecord[]
}

/** Writes the purchase with its payments and files, receives its goods and raises the balance. Returns its id. */
export function writePurchase(tx: Tx, purchase: NewPurchase): string {
  const { input, identity, actor, invoiceNumber, supplier, priced } = purchase
  // What is taken out here and on the next line has no place in the row as the request gives it,
  // so that `fields` can be spread into the insert. The amounts come in cents from `priced`.
  const { lines, payments, attachments, supplierName, purchaseDiscount, ...rest } = input
  const { additionalCost, additionalTax, additionalVatRecoveryBps, ...fields } = rest
  // The request may give just a name, so the id is that of the supplier found.
  const supplierId = supplier.id
  const supplierInvoiceNumber = input.supplierInvoiceNumber || null
  // Has to run before the insert: its search for a taken invoice number could otherwise find this
  // very purchase.
  assertSupplierTerms(tx, supplier, priced, supplierInvoiceNumber)

  const purchaseId = newId()
  const completedAt = isoNow()
  // The request's fields go first, so that the values after them win where names coincide: an
  // empty branch name ends as null, and an absent invoice date as `completedAt`.
  insertRow(tx, purchases, {
    ...fields,
    id: purchaseId,
    invoiceNumber,
    kind: 'purchase',
    status: 'completed',
    ...identity,
    supplierId,
    supplierSnapshotJson: JSON.stringify(supplier),
    actorUserId: actor.id,
    supplierInvoiceNumber,
    ...purchaseDates(input, supplier, completedAt),
    branchName: input.branchName || null,
    warehouseName: input.warehouseName || null,
    ...priced.amounts,
    notes: input.notes ?? null,
    completedAt,
  })
  const received = priced.lines.map(line => writeLine(tx, purchaseId, line))
  for (const { amount, reference, ...payment } of payments)
    insertRow(tx, supplierPayments, {
      ...payment,
      supplierId,
      purchaseId,
      amountCents: toCents(amount),
      reference: reference || null,
    })
  storeAttachments(tx, { purchaseId }, purchase.files)

  // after the lines: a movement takes its exact value from its line, not from the rounded unit cost
  receivePurchaseLinesTx(tx, actor.id, purchaseId, received)
  // A purchase paid in full leaves the balance alone; one of 227.70 with 100 paid raises it by
  // 127.70.
  if (priced.dueCents > 0) changeSupplierBalance(tx, supplierId, priced.dueCents)
  const { totalCents } = priced.amounts
  recordChange(tx, {
    actor,
    action: 'purchase.complete',
    entity: 'Purchase',
    entityId: purchaseId,
    newValue: { invoiceNumber, totalCents, supplierId, requestKey: input.requestKey },
  })
  return purchaseId
}

function writeLine(tx: Tx, purchaseId: string, line: BoughtLine): PurchaseReceiptLine {
  const { productId, quantity, unitPriceCents, taxCents, lineTotalCents, inventoryCostCents, batch } = line
  const purchaseLineId = newId()
  // The discount is worked back from the total: 4 at 2500 make 10000, and a line total of 9200
  // with 1200 tax leaves 8000, so 2000 was taken off.
  insertRow(tx, purchaseLineItems, {
    id: purchaseLineId,
    purchaseId,
    productId,
    productSku: line.productSku,
    productName: line.productName,
    productBarcode: line.product.barcode,
    unitName: line.product.unitName,
    quantity,
    unitPriceCents,
    // with its share of the purchase's discount
    discountCents: unitPriceCents * quantity - (lineTotalCents - taxCents),
    taxRateBps: line.taxRateBps,
    taxCents,
    lineTotalCents,
    vatRecoveryBps: line.vatRecoveryBps,
    recoverableTaxCents: line.recoverableTaxCents,
    inventoryCostCents,
    producedAt: batch.producedAt?.toISOString() ?? null,
    expiresAt: batch.expiresAt?.toISOString() ?? null,
    batchNumber: batch.batchNumber,
  })
  // Rounded, so it may not multiply back: 1000 cents over 3 pieces give 333, and 3 times that is
  // 999. The quantity must be above 0.
  const unitCostCents = roundRatio(inventoryCostCents, 1, quantity)
  return { productId, quantity, unitCostCents, purchaseLineId, ...batch }
}
