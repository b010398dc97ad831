/*
 * Books a payment against what a customer owes. The checks all come before the first write; then
 * the payment, the new balance, the audit record and the event are written in the caller's
 * transaction.
 */
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { RecordCustomerPaymentInput } from '#contract/customers.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { enqueueSyncEvent, findRow, insertRow, isoNow, newId, type Tx } from '#main/runtime/index.ts'
import { customerPayments, sales } from '../tables.ts'
import { buildCustomerPaymentPayload } from './customer-payloads.ts'
import { type Customer, changeCustomerBalance, existingCustomer } from './customer-record.ts'

/** Lowers the customer's balance, and returns the customer. A sale that the payment names doesn't change. */
export function recordCustomerPayment(
  tx: Tx,
  { amount, saleId = null, reference = null, ...fields }: RecordCustomerPaymentInput,
  actor: AuthenticatedUser,
): Customer {
  const { customerId } = fields
  const customer = existingCustomer(tx, customerId)
  const amountCents = toCents(amount)
  // Compared in cents after rounding, so 0.004 counts as 0. Paying exactly the balance is allowed
  // and brings it to zero.
  if (amountCents <= 0) throw refusal(saleMessages.paymentNotPositive)
  if (amountCents > customer.balanceCents) throw refusal(saleMessages.paymentAboveBalance)
  if (saleId) {
    const sale = findRow(tx, sales, saleId)
    // A sale that isn't found yields undefined here, which differs from the customer's id, so it
    // is refused like another customer's sale.
    if (sale?.customerId !== customerId || sale.status !== 'completed')
      throw notFound(saleMessages.customerSaleNotFound)
  }

  const payment = { ...fields, id: newId(), saleId, amountCents, reference, createdAt: isoNow() }
  insertRow(tx, customerPayments, payment)
  const balanceCents = changeCustomerBalance(tx, customerId, -amountCents)
  recordChange(tx, {
    actor,
    action: 'customer.payment',
    entity: 'Customer',
    entityId: customerId,
    newValue: { amountCents, saleId },
  })
  enqueueSyncEvent(tx, {
    entityType: 'customer_payment',
    entityId: payment.id,
    operation: 'created',
    payload: buildCustomerPaymentPayload(payment, balanceCents),
  })
  // `customer` was read before the payment, so its old balance is replaced.
  return { ...customer, balanceCents }
}
