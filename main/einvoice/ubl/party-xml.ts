/*
 * Builds the seller's or buyer's part of the invoice, as Markup for the document or as text by
 * itself. Identification and VAT number are left out when absent, while the address and the
 * registered name are required.
 */
import type { InvoiceParty, PartyAddress } from '../invoice/invoice.ts'
import { element, leaf, type Markup, optionalLeaf, writeXml } from '../xml/write-xml.ts'
import { INDENT } from './names.ts'
import { VAT_SCHEME } from './tax-xml.ts'

/**
 * Becomes part of the element name: Supplier gives cac:AccountingSupplierParty.
 */
type Role = 'Supplier' | 'Customer'

/**
 * The indent has to be that of the place in the document, if the text is to match it there.
 */
export const buildPartyXml = (party: InvoiceParty, role: Role, indent: string): string =>
  writeXml(accountingParty(party, role), indent, INDENT)

export function accountingParty(party: InvoiceParty, role: Role): Markup {
  const { identification, vatNumber } = party
  return element(`cac:Accounting${role}Party`, [
    element('cac:Party', [
      identification &&
        element('cac:PartyIdentification', [
          leaf('cbc:ID', identification.value, { schemeID: identification.schemeId }),
        ]),
      postalAddress(party.address),
      vatNumber && element('cac:PartyTaxScheme', [leaf('cbc:CompanyID', vatNumber), VAT_SCHEME]),
      element('cac:PartyLegalEntity', [leaf('cbc:RegistrationName', party.registrationName)]),
    ]),
  ])
}

/**
 * A required field that is undefined makes leaf throw, whereas an optional one that is undefined
 * or empty leaves no element.
 */
const postalAddress = (address: PartyAddress): Markup =>
  element('cac:PostalAddress', [
    leaf('cbc:StreetName', address.street),
    optionalLeaf('cbc:AdditionalStreetName', address.additionalStreet),
    leaf('cbc:BuildingNumber', address.buildingNumber),
    optionalLeaf('cbc:PlotIdentification', address.plotIdentification),
    optionalLeaf('cbc:CitySubdivisionName', address.citySubdivision),
    leaf('cbc:CityName', address.city),
    leaf('cbc:PostalZone', address.postalCode),
    optionalLeaf('cbc:CountrySubentity', address.countrySubentity),
    element('cac:Country', [leaf('cbc:IdentificationCode', address.country)]),
  ])
