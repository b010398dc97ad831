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

/** The completed documents without an e-invoice that must have one. Triggers write and remove the rows. */
export const pendingEInvoices = sqliteTable('PendingEInvoice', {
  /** In the order of completion. The id is the document's. */
  ...recordKeys(),
  /** Of the device that issued when the document was completed. */
  environment: text().notNull(),
  invoiceKind: text().$type<'standard' | 'simplified'>().notNull(),
})

/** "submitted": signed, and waiting for the tax authority. "failed": it could not be signed. */
export type ZatcaInvoiceStatus = 'submitted' | 'accepted' | 'rejected' | 'failed'

/** The one e-invoice of a sale, a credit note or a debit note. Its rows are large: select columns by name. */
export const zatcaInvoices = sqliteTable('ZatcaInvoice', {
  ...recordKeys(),
  saleId: text().notNull(),
  deviceId: text().notNull(),
  uuid: text().notNull(),
  /** The device's invoice counter, and the hash of the invoice before; empty for its first. */
  icv: integer().notNull(),
  pih: text().notNull(),
  /** "388" invoice, "381" credit note, "383" debit note. */
  invoiceType: text().notNull(),
  /** "0100000" standard, which the tax authority clears; "0200000" simplified, which is reported. */
  invoiceSubtype: text().notNull(),
  status: text().$type<ZatcaInvoiceStatus>().notNull(),
  /** When the sale was completed, not when it was signed. */
  issuedAt: text().notNull(),
  createdAt: createdAt(),
  /** "unsigned" when it could not be signed; `qrBase64` is then "pending". */
  xmlHash: text().notNull(),
  qrBase64: text().notNull(),
  totalSnapshotJson: text().notNull(),
  sellerSnapshotJson: text().notNull(),
  buyerSnapshotJson: text(),
  lineSnapshotJson: text().notNull(),
  xmlBase64: text().notNull(),
  clearedXmlBase64: text(),
  /** Set by a trigger when an accepting answer lists warnings. Only the monitor's index needs it. */
  hasWarnings: flag().notNull().default(false),
})

/** One attempt to clear or report an e-invoice, or the reason why it could not be signed. */
export const zatcaSubmissions = sqliteTable('ZatcaSubmission', {
  ...recordKeys(),
  zatcaInvoiceId: text().notNull(),
  attemptNumber: integer().notNull(),
  /** The HTTP status; "0" when the gateway wasn't reached. */
  responseStatus: text(),
  outcome: text().$type<'accepted' | 'rejected' | 'failed'>().notNull(),
  submittedAt: createdAt(),
  responseBody: text().notNull(),
})

/** The onboarding journal. Its readers order it by `id`, so that is a number here, and there is no `seq`. */
export const zatcaAuditLogs = sqliteTable('ZatcaAuditLog', {
  id: integer().primaryKey(),
  entity: text().notNull(),
  /** The device, or "-". */
  entityId: text().notNull(),
  saleId: text(),
  action: text().notNull(),
  at: createdAt(),
  /** JSON, without secrets. */
  detail: text().notNull(),
})

/** Only listed: what is sent again follows from the status of the e-invoices. */
export const zatcaQueue = sqliteTable('ZatcaQueue', {
  ...recordKeys(),
  invoiceId: text().notNull(),
  retryCount: integer().notNull().default(0),
  createdAt: createdAt(),
})
