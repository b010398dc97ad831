import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

/** The seller as the tax authority knows it: one row for each environment, such as "default-production". */
export const zatcaConfigurations = sqliteTable('ZatcaConfiguration', {
  ...recordKeys(),
  branchId: text().notNull().default('default'),
  environment: text().notNull(),
  vatNumber: text().notNull(),
  crNumber: text(),
  buildingNumber: text(),
  street: text(),
  streetAr: text(),
  district: text(),
  districtAr: text(),
  city: text(),
  cityAr: text(),
  postalCode: text(),
  country: text(),
  organizationName: text(),
  branchName: text(),
  /** Four flags, 0 or 1: the first allows standard invoices, the second simplified ones. */
  invoiceTypes: text().notNull(),
  isEnabled: flag().notNull(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

/** A unit that issues e-invoices. Its secrets never come into the database. */
export const zatcaDevices = sqliteTable('ZatcaDevice', {
  ...recordKeys(),
  branchId: text().notNull().default('default'),
  commonName: text().notNull(),
  egsSerialNumber: text().notNull(),
  environment: text().notNull(),
  /** Counter and hash of the last signed invoice; the next invoice chains to them. */
  currentIcv: integer().notNull().default(0),
  lastPih: text(),
  isActive: flag().notNull().default(true),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

export const zatcaCertificates = sqliteTable('ZatcaCertificate', {
  ...recordKeys(),
  deviceId: text().notNull(),
  type: text().$type<'compliance' | 'production'>().notNull(),
  binarySecurityToken: text().notNull(),
  requestId: text(),
  expiresAt: text(),
  isActive: flag().notNull().default(true),
  createdAt: createdAt(),
})
