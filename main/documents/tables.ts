import { sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { recordKeys } from '#main/runtime/index.ts'

/** The shop as its documents name it: one row, "default". */
export const companyProfiles = sqliteTable('CompanyProfile', {
  ...recordKeys(),
  name: text().notNull(),
  legalName: text(),
  address: text(),
  phone: text(),
  email: text(),
  taxId: text(),
  vatNumber: text(),
  crNumber: text(),
  postalCode: text(),
  footerText: text(),
  /** Base64, up to two million characters: select it only where the image is needed. */
  logoData: text(),
  logoMimeType: text(),
  buildingNumber: text(),
  street: text(),
  district: text(),
  city: text(),
})
