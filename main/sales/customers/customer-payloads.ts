import type { customerPayments } from '../tables.ts'
import type { Customer } from './customer-record.ts'

/** The payload of a customer's outbox event. */
export const buildCustomerPayload = (customer: Customer) => ({
  id: customer.id,
  name: customer.name,
  phone: customer.phone,
  creditLimitCents: customer.creditLimitCents,
  balanceCents: customer.balanceCents,
  vatNumber: customer.vatNumber,
  isActive: customer.isActive,
})

/** The payload of a payment's outbox event, with the customer's balance after it. */
export const buildCustomerPaymentPayload = (
  payment: Omit<typeof customerPayments.$inferSelect, 'seq'>,
  balanceCents: number,
) => ({
  id: payment.id,
  customerId: payment.customerId,
  saleId: payment.saleId,
  method: payment.method,
  amountCents: payment.amountCents,
  reference: payment.reference,
  balanceCents,
  createdAt: payment.createdAt,
})
