import type { SafeCustomerSummary } from '#contract/customers.ts'

/** What a standard tax invoice says of its buyer, as typed. */
export interface Buyer {
  readonly name: string
  readonly vatNumber: string
  readonly crNumber: string
  readonly street: string
  readonly buildingNumber: string
  readonly district: string
  readonly city: string
  readonly postalCode: string
}

export const EMPTY_BUYER: Buyer = {
  name: '',
  vatNumber: '',
  crNumber: '',
  street: '',
  buildingNumber: '',
  district: '',
  city: '',
  postalCode: '',
}

/** The customer's own details, empty where there are none. */
export const buyerOf = (customer: SafeCustomerSummary): Buyer => ({
  name: customer.name,
  vatNumber: customer.vatNumber ?? '',
  crNumber: customer.crNumber ?? '',
  street: customer.street ?? '',
  buildingNumber: customer.buildingNumber ?? '',
  district: customer.district ?? '',
  city: customer.city ?? '',
  postalCode: customer.postalCode ?? '',
})
