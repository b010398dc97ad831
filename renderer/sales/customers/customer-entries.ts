import type { SafeCustomerSummary, UpdateCustomerInput } from '#contract/customers.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'

/** The customer form's entries, as typed. */
export interface CustomerEntries {
  readonly name: string
  readonly phone: string
  readonly creditLimit: string
}

export const entriesOf = (customer?: SafeCustomerSummary): CustomerEntries => ({
  name: customer?.name ?? '',
  phone: customer?.phone ?? '',
  creditLimit: String(customer?.creditLimit ?? 0),
})

export const inputOf = ({ name, phone, creditLimit }: CustomerEntries) => ({
  name,
  phone: phone.trim() || null,
  creditLimit: Number(creditLimit),
})

/** Names only what the user has changed since the form opened: all else stays as it is stored by now. */
export const updateOf = (
  opened: SafeCustomerSummary,
  sent: readonly CustomerEntries[],
  entries: CustomerEntries,
): UpdateCustomerInput => ({
  customerId: opened.id,
  ...changedFields(inputOf(entriesOf(opened)), sent.map(inputOf), inputOf(entries)),
})
