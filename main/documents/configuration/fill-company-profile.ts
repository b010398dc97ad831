/*
 * Completes the stored company profile with values from the ZATCA device form, inside the caller's
 * transaction. It reads the one row, picks out the columns that are blank or hold an invalid VAT
 * number, and writes just those back.
 */
import { eq } from 'drizzle-orm'
import { isValidVatNumber } from '#common/buyer-vat.ts'
import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import { type Tx, updateRow } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { companyProfiles } from '../tables.ts'

/** Saves the owner typing the seller twice; what the profile already says is kept, but no wrong VAT number. */
export function fillCompanyProfile(tx: Tx, form: ZatcaDeviceForm): void {
  const { id, legalName, vatNumber, crNumber, buildingNumber, street, district, city, postalCode } =
    companyProfiles
  const profile = tx
    .select({ legalName, vatNumber, crNumber, buildingNumber, street, district, city, postalCode })
    .from(companyProfiles)
    .where(eq(id, ONLY_ROW))
    .get()
  // The legal name is the one column looked up here that takes its value from a form field of
  // another name.
  const offered: Readonly<Record<string, unknown>> = { ...form, legalName: form.organizationName }
  // Without a row there are no entries, so nothing is written.
  const filled = Object.entries(profile ?? {})
    .filter(([field, value]) => (field === 'vatNumber' ? !isValidVatNumber(value) : !value?.trim()))
    .map(([field]) => [field, offered[field]])
  if (filled.length > 0) updateRow(tx, companyProfiles, ONLY_ROW, Object.fromEntries(filled))
}
