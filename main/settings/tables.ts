import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { TemplateLayout } from '#contract/business-track.ts'
import type { BarcodeScanMode, ServiceChargePolicy } from '#contract/settings.ts'
import { createdAt, recordKeys, updatedAt } from '#main/runtime/index.ts'

/** One row, "default". */
export const systemSettings = sqliteTable('SystemSettings', {
  ...recordKeys(),
  currencyCode: text().notNull().default('SAR'),
  currencySymbol: text().notNull().default('SAR'),
  /** The one VAT rate of every product. */
  defaultTaxRateBps: integer().notNull().default(1500),
  barcodePrefix: text().notNull().default(''),
  barcodeScanMode: text().$type<BarcodeScanMode>().notNull().default('keyboard'),
  expiryWarningDays: integer().notNull().default(30),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

/** One row, "default". */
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
