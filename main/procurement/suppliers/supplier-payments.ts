/*
 * Records a payment to a supplier inside the caller's transaction. The amount is checked against
 * the supplier's balance and, where a purchase is named, against what is still due on it. The
 * purchase, payment row, balance and audit record are then written in that order, so a throw part
 * way relies on the caller's transaction to undo the earlier writes.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { SupplierPaymentSummary } from '#contract/purchases.ts'
import type { RecordSupplierPaymentInput } from '#contract/supplier-accounts.ts'
import { recordChange } from '#main/access/index.ts'
import { findRow, insertRow, mustExist, newId, type Tx, updateRow } from '#main/runtime/index.ts'
import { purchases, supplierPayments, suppliers } from '../tables.ts'
import { settlementsOf } from './settlement.ts'
import { changeSupplierBalance } from './supplier-record.ts'

export type SupplierPayment = typeof supplierPayments.$inferSelect

export const mapSupplierPayment = (payment: SupplierPayment): SupplierPaymentSummary => ({
  id: payment.id,
  method: payment.method,
  amount: fromCents(payment.amountCents),
  reference: payment.reference,
  createdAt: payment.createdAt,
})

/** Pays against the supplier's balance, and against one purchase where it is named. Returns the payment's id. */
export function applySupplierPayment(
  tx: Tx,
  { amount, reference, ...payment }: RecordSupplierPaymentInput,
  actor: AuthenticatedUser,
): string {
  const { supplierId, purchaseId = null } = payment
  const supplier = findRow(tx, suppliers, supplierId)
  if (!supplier?.isActive) throw notFound(procurementMessages.supplierNotPayable)
  const amountCents = toCents(amount)
  // A balance of 10,000 cents accepts 100.00 and refuses 100.01. With a zero or negative balance
  // every amount is refused.
  if (amountCents <= 0 || amountCents > supplier.balanceCents)
    throw refusal(procurementMessages.paymentAboveBalance)
  if (purchaseId) payPurchase(tx, supplierId, purchaseId, amountCents)

  const id = newId()
  // The spread carries supplierId and the other remaining input fields; an empty reference is
  // stored as null.
  insertRow(tx, supplierPayments, {
    ...payment,
    id,
    amountCents,
    reference: reference || null,
  })
  changeSupplierBalance(tx, supplierId, -amountCents)
  recordChange(tx, {
    actor,
    action: 'supplier.payment',
    entity: 'Supplier',
    entityId: supplierId,
    newValue: { amountCents, purchaseId },
  })
  return id
}

function payPurchase(tx: Tx, supplierId: string, purchaseId: string, amountCents: number): void {
  const purchase = findRow(tx, purchases, purchaseId)
  // A missing purchase yields undefined here, so it is refused just like a return or another
  // supplier's purchase.
  if (purchase?.supplierId !== supplierId || purchase.kind !== 'purchase')
    throw refusal(procurementMessages.purchaseNotPayable)
  const { dueCents } = mustExist(settlementsOf(tx, [purchase]).get(purchaseId))
  if (amountCents > dueCents) throw refusal(procurementMessages.paymentAboveDue)
  // With 3,000 cents already paid and 2,000 due, a payment of 2,000 stores 5,000.
  updateRow(tx, purchases, purchaseId, { amountPaidCents: purchase.amountPaidCents + amountCents })
}
