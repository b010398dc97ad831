/*
 * Fills gaps in the seller's details field by field, so a value of the profile's own stays beside
 * borrowed ones. An empty text counts as a gap, like null.
 */
import type { DocumentCompany } from '#common/documents/document-input.ts'
import type { Reader } from '#main/runtime/index.ts'
import { zatcaSellerFallback } from './e-invoice.ts'

/** What the profile lacks is taken from the e-invoicing device. */
export function withRegisteredSeller(db: Reader, profile: DocumentCompany): DocumentCompany {
  const seller = zatcaSellerFallback(db)
  return {
    ...profile,
    legalName: profile.legalName || seller?.organizationName,
    vatNumber: profile.vatNumber || seller?.vatNumber,
    crNumber: profile.crNumber || seller?.crNumber,
    postalCode: profile.postalCode || seller?.postalCode,
  }
}
