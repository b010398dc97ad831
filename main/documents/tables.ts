import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { ReceiptFormat } from '#contract/printing.ts'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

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
  buildingNumber: text(),
  street: text(),
  district: text(),
  city: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
  logoMimeType: text(),
  /** Base64, up to two million characters: select it only where the image is needed. */
  logoData: text(),
})

/** One row, "default". A store and a café of one device each have their own. */
export const printSettings = sqliteTable('PrintSettings', {
  ...recordKeys(),
  /** Null: the user chooses in the system's print dialog. */
  thermalPrinterName: text(),
  a4PrinterName: text(),
  defaultFormat: text().$type<ReceiptFormat>().notNull().default('thermal'),
  thermalPaperWidthMm: integer().notNull().default(80),
  autoPrintOnComplete: flag().notNull().default(false),
  copies: integer().notNull().default(1),
})
