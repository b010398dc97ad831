import { AuthDomainError } from '#contract/domain-error.ts'
import { formMessages } from '#contract/form-messages.ts'
import type { CompanyProfileSummary } from '#contract/printing.ts'
import { type Db, findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { companyProfiles, printSettings } from '../tables.ts'

export type CompanyRecord = typeof companyProfiles.$inferSelect
export type SettingsRecord = typeof printSettings.$inferSelect

/** Creates the two rows; existing ones are left alone. */
export function seedDefaults(db: Db): void {
  db.transaction(tx => {
    tx.insert(companyProfiles)
      .values({
        id: ONLY_ROW,
        name: 'My Store',
        address: 'Main Street, Local Branch',
        footerText: 'Thank you for shopping with us.',
      })
      .onConflictDoNothing()
      .run()
    tx.insert(printSettings).values({ id: ONLY_ROW }).onConflictDoNothing().run()
  })
}

export function requireCompanyRecord(db: Reader): CompanyRecord {
  const company = findRow(db, companyProfiles, ONLY_ROW)
  if (!company) throw new AuthDomainError('DATABASE_UNAVAILABLE', formMessages.companyMissing.en)
  return company
}

export function requireSettingsRecord(db: Reader): SettingsRecord {
  const settings = findRow(db, printSettings, ONLY_ROW)
  if (!settings) throw new AuthDomainError('DATABASE_UNAVAILABLE', formMessages.printSettingsMissing.en)
  return settings
}

export const mapCompanyProfile = (company: CompanyRecord): CompanyProfileSummary => ({
  name: company.name,
  legalName: company.legalName,
  address: company.address,
  phone: company.phone,
  email: company.email,
  taxId: company.taxId,
  vatNumber: company.vatNumber,
  crNumber: company.crNumber,
  postalCode: company.postalCode,
  footerText: company.footerText,
  hasLogo: Boolean(company.logoData && company.logoMimeType),
  logoMimeType: company.logoMimeType,
})
