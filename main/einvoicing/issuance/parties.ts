/*
 * Builds the two parties of an e-invoice: the seller from the company profile and the ZATCA
 * configuration, the buyer from the customer alone. Empty address parts get placeholders, so an
 * address always has all its fields, while a missing registration number leaves the identification
 * out.
 */
import { eq } from 'drizzle-orm'
import { companyProfiles } from '#main/documents/tables.ts'
import type { InvoiceParty } from '#main/einvoice/index.ts'
import { prepared, type Reader } from '#main/runtime/index.ts'
import type { customers } from '#main/sales/tables.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import type { zatcaConfigurations } from '../tables.ts'
import { firstFilled, xmlText } from './xml-text.ts'

type AddressField = 'street' | 'buildingNumber' | 'district' | 'city' | 'postalCode'

/**
 * Based on the insert type, so columns that may be empty can be left out by the caller.
 */
type SellerConfiguration = Pick<
  typeof zatcaConfigurations.$inferInsert,
  AddressField | 'vatNumber' | 'crNumber' | 'organizationName' | 'branchName'
>

export type Buyer = Pick<typeof customers.$inferInsert, AddressField | 'name' | 'vatNumber' | 'crNumber'>

const selectCompany = prepared(db => {
  const { name, legalName, crNumber, street, buildingNumber, district, city, postalCode } = companyProfiles
  return db
    .select({ name, legalName, crNumber, street, buildingNumber, district, city, postalCode })
    .from(companyProfiles)
    .where(eq(companyProfiles.id, ONLY_ROW))
})

/** The name comes from the company profile first, everything else from the configuration first. */
export function buildZatcaSeller(db: Reader, config: SellerConfiguration): InvoiceParty {
  // There may be no profile row yet; the configuration then has to supply everything, the name
  // included.
  const company = selectCompany.get(db)
  // Blank text counts as missing, and if both sources are blank the result is falsy, which lets
  // the placeholders below take over.
  const either = (field: AddressField | 'crNumber') => firstFilled(config[field], company?.[field])
  return {
    registrationName:
      firstFilled(company?.legalName, company?.name, config.organizationName) ||
      `Org-${xmlText(config.crNumber) || 'unknown'}`,
    vatNumber: config.vatNumber,
    ...commercialRegistration(either('crNumber')),
    address: {
      street: either('street') || 'N/A',
      buildingNumber: either('buildingNumber') || '0000',
      citySubdivision: either('district') || 'N/A',
      city: firstFilled(either('city'), config.branchName) || 'Riyadh',
      postalCode: either('postalCode') || '00000',
      country: 'SA',
    },
  }
}

/**
 * Unlike the seller, a buyer may have no VAT number; the field is then left out, not sent empty.
 */
export const buyerParty = (customer: Buyer): InvoiceParty => ({
  registrationName: xmlText(customer.name) || 'N/A',
  ...(customer.vatNumber && { vatNumber: xmlText(customer.vatNumber) }),
  ...commercialRegistration(customer.crNumber),
  address: {
    street: firstFilled(customer.street, 'N/A'),
    buildingNumber: firstFilled(customer.buildingNumber, '0000'),
    citySubdivision: firstFilled(customer.district, 'N/A'),
    city: firstFilled(customer.city, 'N/A'),
    postalCode: firstFilled(customer.postalCode, '00000'),
    country: 'SA',
  },
})

function commercialRegistration(crNumber: string | null | undefined): Pick<InvoiceParty, 'identification'> {
  // Only ASCII letters and digits stay: "10-10" becomes "1010", while "١٢٣" leaves nothing and so
  // gives no identification.
  const value = crNumber?.replace(/[^A-Za-z0-9]/g, '')
  return value ? { identification: { schemeId: 'CRN', value } } : {}
}
