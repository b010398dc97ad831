/*
 * Defines the SQLite tables of the shop's settings, of its branch profile and of the two counters
 * that number documents. Code addresses the row of a table by `ONLY_ROW`, so reads and upserts
 * have to use that same id. The defaults of the system settings live in one object, which serves
 * both the columns and readers that find no row.
 */
import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { STANDARD_VAT_BPS } from '#common/vat.ts'
import type { TemplateLayout } from '#contract/business-track.ts'
import type { BarcodeScanMode, ServiceChargePolicy } from '#contract/settings.ts'
import { createdAt, recordKeys, updatedAt } from '#main/runtime/index.ts'

/** The id of the one row that each of these tables has. */
export const ONLY_ROW = 'default'

/**
 * `as const` keeps 'keyboard' a literal type, which the `BarcodeScanMode` column needs; a plain
 * string would not compile there. Rows that are already stored keep their values when a default
 * changes here.
 */
export const SYSTEM_DEFAULTS = {
  currencyCode: 'SAR',
  currencySymbol: 'SAR',
  defaultTaxRateBps: STANDARD_VAT_BPS,
  barcodePrefix: '',
  barcodeScanMode: 'keyboard',
  expiryWarningDays: 30,
} as const

/**
 * Each setting is not null and has a default, so an insert may leave any of them out. `$type`
 * narrows the type for TypeScript only: the database itself takes any text as a scan mode.
 */
export const systemSettings = sqliteTable('SystemSettings', {
  ...recordKeys(),
  currencyCode: text().notNull().default(SYSTEM_DEFAULTS.currencyCode),
  currencySymbol: text().notNull().default(SYSTEM_DEFAULTS.currencySymbol),
  /** The one VAT rate of every product. */
  defaultTaxRateBps: integer().notNull().default(SYSTEM_DEFAULTS.defaultTaxRateBps),
  barcodePrefix: text().notNull().default(SYSTEM_DEFAULTS.barcodePrefix),
  barcodeScanMode: text().$type<BarcodeScanMode>().notNull().default(SYSTEM_DEFAULTS.barcodeScanMode),
  expiryWarningDays: integer().notNull().default(SYSTEM_DEFAULTS.expiryWarningDays),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

/**
 * `name` and `code` have no default, so the first insert must supply both, while the contact
 * details and the return policy may stay null.
 */
export const branchProfiles = sqliteTable('BranchProfile', {
  ...recordKeys(),
  name: text().notNull(),
  code: text().notNull(),
  address: text(),
  phone: text(),
  email: text(),
  templateLayout: text().$type<TemplateLayout>().notNull().default('cafe'),
  returnPolicy: text(),
  serviceChargePolicy: text().$type<ServiceChargePolicy>().notNull().default('before_tax'),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

/** The one counter of all sale documents: one row, "default". */
export const invoiceSequences = sqliteTable('InvoiceSequence', {
  ...recordKeys(),
  prefix: text().notNull().default('INV'),
  nextNumber: integer().notNull().default(1),
})

/** The one counter of purchase documents: one row, "default". */
export const purchaseInvoiceSequences = sqliteTable('PurchaseInvoiceSequence', {
  ...recordKeys(),
  prefix: text().notNull().default('PUR'),
  nextNumber: integer().notNull().default(1),
})
