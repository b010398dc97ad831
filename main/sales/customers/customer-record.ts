/*
 * Reads a customer's row, moves its balance and turns it into the summary that requests are
 * answered with. Amounts stay in whole cents until `mapSafeCustomer` converts them.
 */
import { fromCents } from '#common/decimal.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { notFound } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { findRow, type Reader, type Tx, updateRow, type WholeAnswer } from '#main/runtime/index.ts'
import { customers } from '../tables.ts'

export type Customer = typeof customers.$inferSelect

export function existingCustomer(db: Reader, id: string): Customer {
  const customer = findRow(db, customers, id)
  if (!customer) throw notFound(saleMessages.customerNotFound)
  return customer
}

/** Raises what the customer owes, or lowers it where the change is negative; returns the new balance. */
export function changeCustomerBalance(tx: Tx, customerId: string, deltaCents: number): number {
  // The balance is read again in the caller's transaction, so successive changes add up: 1150 with
  // a change of -150 becomes 1000. Neither the credit limit nor a balance below zero is checked
  // here; a caller with such a rule applies it first, as `recordCustomerPayment` does.
  const balanceCents = existingCustomer(tx, customerId).balanceCents + deltaCents
  updateRow(tx, customers, customerId, { balanceCents })
  return balanceCents
}

export const mapSafeCustomer = (customer: Customer): WholeAnswer<SafeCustomerSummary> => ({
  id: customer.id,
  name: customer.name,
  phone: customer.phone,
  vatNumber: customer.vatNumber,
  crNumber: customer.crNumber,
  street: customer.street,
  buildingNumber: customer.buildingNumber,
  district: customer.district,
  city: customer.city,
  postalCode: customer.postalCode,
  creditLimit: fromCents(customer.creditLimitCents),
  balance: fromCents(customer.balanceCents),
  isActive: customer.isActive,
  createdAt: customer.createdAt,
})
