import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

/** A sale, a credit note ("return") or a debit note. Once completed it never changes. */
export const sales = sqliteTable('Sale', {
  ...recordKeys(),
  invoiceNumber: text(),
  platformOrderId: text(),
  status: text().$type<'suspended' | 'completed' | 'cancelled'>().notNull(),
  kind: text().$type<'sale' | 'return' | 'debit'>().notNull().default('sale'),
  saleType: text().$type<'cash' | 'credit'>().notNull(),
  cashierUserId: text().notNull(),
  shiftId: text(),
  customerId: text(),
  originalSaleId: text(),
  returnReason: text(),
  /** Before every discount. */
  subtotalCents: integer().notNull(),
  /** The lines' discounts and the sale's. */
  discountCents: integer().notNull(),
  taxCents: integer().notNull(),
  totalCents: integer().notNull(),
  /** The sum of all payment rows, "credit" included. */
  amountPaidCents: integer().notNull().default(0),
  changeCents: integer().notNull().default(0),
  notes: text(),
  suspendedLabel: text(),
  templateLayout: text().$type<'retail' | 'cafe'>(),
  invoiceKind: text().$type<'standard' | 'simplified'>(),
  completedAt: text(),
  cancelledAt: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

export const saleLineItems = sqliteTable('SaleLineItem', {
  ...recordKeys(),
  saleId: text().notNull(),
  productId: text().notNull(),
  productSku: text().notNull(),
  productName: text().notNull(),
  quantity: integer().notNull(),
  /** Without the options on a sale, with them on a return. */
  unitPriceCents: integer().notNull(),
  /** The line's own, without its share of the sale's discount. */
  discountCents: integer().notNull().default(0),
  taxRateBps: integer().notNull(),
  taxCategory: text().$type<'S' | 'Z' | 'E'>().notNull().default('S'),
  taxExemptionCode: text(),
  taxCents: integer().notNull(),
  lineTotalCents: integer().notNull(),
  /** Null when the shop had entered none, and on documents from before it was kept. */
  productNameAr: text(),
})

/** An option of a line as it was sold; without `optionId`, an addition typed by hand. */
export const saleLineModifiers = sqliteTable('SaleLineModifier', {
  ...recordKeys(),
  saleLineItemId: text().notNull(),
  optionId: text(),
  nameSnapshot: text().notNull(),
  /** For each unit of the line. */
  quantity: integer().notNull(),
  unitPriceCents: integer().notNull(),
  nameSnapshotAr: text(),
})

/** The tenders of a document. Cash is what was handed over, change included; "credit" stays on the account. */
export const payments = sqliteTable('Payment', {
  ...recordKeys(),
  saleId: text().notNull(),
  method: text().$type<'cash' | 'card' | 'credit'>().notNull(),
  amountCents: integer().notNull(),
  reference: text(),
  createdAt: createdAt(),
})

export const customers = sqliteTable('Customer', {
  ...recordKeys(),
  name: text().notNull(),
  phone: text(),
  vatNumber: text(),
  crNumber: text(),
  street: text(),
  buildingNumber: text(),
  district: text(),
  city: text(),
  postalCode: text(),
  /** 0 means no limit. */
  creditLimitCents: integer().notNull().default(0),
  /** What the customer owes the shop. */
  balanceCents: integer().notNull().default(0),
  isActive: flag().notNull().default(true),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

/** Money received against a customer's balance. */
export const customerPayments = sqliteTable('CustomerPayment', {
  ...recordKeys(),
  customerId: text().notNull(),
  saleId: text(),
  method: text().$type<'cash' | 'card' | 'transfer'>().notNull(),
  amountCents: integer().notNull(),
  reference: text(),
  createdAt: createdAt(),
})
