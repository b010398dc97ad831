import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import { createdAt, flag, recordKeys } from '#main/runtime/index.ts'

export const suppliers = sqliteTable('Supplier', {
  ...recordKeys(),
  supplierNumber: text(),
  name: text().notNull(),
  phone: text(),
  email: text(),
  profileJson: text(),
  taxIdentity: text(),
  /** What the shop owes; negative when the supplier owes the shop. */
  balanceCents: integer().notNull().default(0),
  isActive: flag().notNull().default(true),
  createdAt: createdAt(),
})

/** Purchase invoices and purchase returns. */
export const purchases = sqliteTable('Purchase', {
  ...recordKeys(),
  invoiceNumber: text(),
  kind: text({ enum: ['purchase', 'return'] }).notNull(),
  status: text({ enum: ['completed'] }).notNull(),
  /** An idempotency key from the screen: a request sent twice is recorded once. */
  requestKey: text(),
  requestHash: text().notNull(),
  supplierId: text().notNull(),
  actorUserId: text().notNull(),
  originalPurchaseId: text(),
  supplierInvoiceNumber: text(),
  invoiceDate: text(),
  receivedAt: text(),
  dueAt: text(),
  branchName: text(),
  warehouseName: text(),
  supplierSnapshotJson: text(),
  additionalCostCents: integer().notNull().default(0),
  additionalTaxCents: integer().notNull().default(0),
  additionalRecoverableTaxCents: integer().notNull().default(0),
  returnReason: text(),
  supplierCreditNoteNumber: text(),
  subtotalCents: integer().notNull(),
  discountCents: integer().notNull(),
  taxCents: integer().notNull(),
  totalCents: integer().notNull(),
  amountPaidCents: integer().notNull().default(0),
  notes: text(),
  completedAt: text(),
  createdAt: createdAt(),
})

export const purchaseLineItems = sqliteTable('PurchaseLineItem', {
  ...recordKeys(),
  purchaseId: text().notNull(),
  productId: text().notNull(),
  productSku: text().notNull(),
  productName: text().notNull(),
  productBarcode: text(),
  unitName: text(),
  quantity: integer().notNull(),
  unitPriceCents: integer().notNull(),
  discountCents: integer().notNull(),
  taxRateBps: integer().notNull(),
  taxCents: integer().notNull(),
  lineTotalCents: integer().notNull(),
  vatRecoveryBps: integer(),
  recoverableTaxCents: integer(),
  /** What the line adds to the value of the stock. */
  inventoryCostCents: integer(),
  producedAt: text(),
  expiresAt: text(),
  batchNumber: text(),
})

/** Which products a supplier offers. */
export const productSuppliers = sqliteTable('ProductSupplier', {
  ...recordKeys(),
  supplierId: text().notNull(),
  productId: text().notNull(),
})

export const supplierPayments = sqliteTable('SupplierPayment', {
  ...recordKeys(),
  supplierId: text().notNull(),
  /** Null for a payment against the balance. */
  purchaseId: text(),
  method: text({ enum: ['cash', 'card', 'transfer'] }).notNull(),
  amountCents: integer().notNull(),
  reference: text(),
  createdAt: createdAt(),
})

/** A supplier's paper, kept either with the supplier's card or with a purchase. */
export const procurementAttachments = sqliteTable('ProcurementAttachment', {
  ...recordKeys(),
  supplierId: text(),
  purchaseId: text(),
  fileName: text().notNull(),
  mimeType: text().$type<ProcurementAttachmentInput['mimeType']>().notNull(),
  sizeBytes: integer().notNull(),
  sha256: text().notNull(),
  dataBase64: text().notNull(),
})
