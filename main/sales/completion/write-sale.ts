/*
 * Stores a sale that has passed its checks, as a new row or by completing the ticket it was
 * resumed from. The row comes first because its id ties together the lines, tenders, stock
 * movements, audit records and the event. Every step uses the caller's transaction, so a failure
 * in one of them must undo the others. The record returned is the one that the event step yields.
 */
import type { TemplateLayout } from '#contract/business-track.ts'
import { recordChange } from '#main/access/index.ts'
import { insertRow, isoNow, newId, type Tx, updateRow } from '#main/runtime/index.ts'
import { changeCustomerBalance } from '../customers/customer-record.ts'
import { enqueueDocumentEvent } from '../records/document-event.ts'
import { moveStock } from '../records/document-stock.ts'
import type { SaleRecord } from '../records/sale-record.ts'
import { writeLines, writePayments } from '../records/write-document.ts'
import { sales } from '../tables.ts'
import { emptyTicket } from '../tickets/resume-ticket.ts'
import type { CheckedSale, SaleRequest } from './check-sale.ts'

interface SaleToWrite extends SaleRequest, CheckedSale {
  readonly invoiceNumber: string
  readonly templateLayout: TemplateLayout
}

/** Writes a checked sale with all that follows from it: stock, the customer's balance, audit records and events. */
export function writeSale(tx: Tx, sale: SaleToWrite): SaleRecord {
  const { actor, totals, customer, paid } = sale
  const saleId = writeSaleRow(tx, sale)
  writeLines(tx, saleId, totals.lines)
  writePayments(tx, saleId, paid.payments)
  moveStock(tx, { type: 'sale', referenceId: saleId, actorUserId: actor.id }, totals.lines)
  // What was paid at once doesn't touch the balance: of 11.50 with 2.00 paid, it grows by 9.50.
  if (customer && paid.unpaidCents > 0) changeCustomerBalance(tx, customer.id, paid.unpaidCents)
  audit(tx, saleId, sale)
  return enqueueDocumentEvent(tx, saleId)
}

function writeSaleRow(tx: Tx, sale: SaleToWrite): string {
  const { totals, paid } = sale
  // the others have become lines, tenders, amounts and the kind of invoice
  const { saleId, customerId, lines, saleDiscount, payments, kindOverride, ...fields } = sale.input
  // One reading of the clock, so that a new sale has equal times for created, updated and
  // completed.
  const now = isoNow()
  // The input is spread first, so the checked values below it win over a field of the same name.
  const completed = {
    ...fields,
    invoiceNumber: sale.invoiceNumber,
    status: 'completed',
    customerId: sale.customer?.id ?? null,
    shiftId: sale.shiftId,
    subtotalCents: totals.subtotalCents,
    discountCents: totals.discountCents,
    taxCents: totals.taxCents,
    totalCents: totals.totalCents,
    amountPaidCents: paid.amountPaidCents,
    changeCents: paid.changeCents,
    notes: fields.notes ?? null,
    suspendedLabel: null,
    templateLayout: sale.templateLayout,
    invoiceKind: sale.invoiceKind,
    completedAt: now,
    updatedAt: now,
  } as const
  // A ticket keeps its id, its creation time and the cashier who opened it, as none of these is in
  // the completed fields. It is emptied here because writeSale writes the final lines afterwards.
  if (saleId) {
    emptyTicket(tx, saleId)
    updateRow(tx, sales, saleId, completed)
    return saleId
  }
  const id = newId()
  const platformOrderId = sale.platform?.platformOrderId ?? null
  insertRow(tx, sales, { ...completed, id, platformOrderId, cashierUserId: sale.actor.id, createdAt: now })
  return id
}

/**
 * Every sale gets the first record; the others depend on the case. An override is recorded with
 * both the kind asked for and the kind issued.
 */
function audit(tx: Tx, entityId: string, sale: SaleToWrite): void {
  const { actor, invoiceNumber, templateLayout, invoiceKind } = sale
  const { kindOverride } = sale.input
  const subject = { actor, entity: 'Sale', entityId }
  const newValue = { invoiceNumber, totalCents: sale.totals.totalCents, templateLayout, invoiceKind }
  recordChange(tx, { ...subject, action: 'sale.complete', newValue })
  if (kindOverride)
    recordChange(tx, { ...subject, action: 'sale.kind.override', newValue: { kindOverride, invoiceKind } })
  const { cashShiftId } = sale.platform ?? {}
  // Recorded when a platform order names a shift for its cash but the sale itself belongs to none.
  if (cashShiftId && !sale.shiftId)
    recordChange(tx, { ...subject, action: 'sale.cash-of-ended-shift', newValue: { shiftId: cashShiftId } })
  if (sale.platform?.audit) recordChange(tx, { ...subject, ...sale.platform.audit })
}
