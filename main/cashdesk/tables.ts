import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, flag, recordKeys } from '#main/runtime/index.ts'

/** One row, "default". */
export const shiftSettings = sqliteTable('ShiftSettings', {
  ...recordKeys(),
  requireShiftForSales: flag().notNull().default(true),
})

/** One cashier's time at the till. The closing figures are written once, when it ends. */
export const shifts = sqliteTable('Shift', {
  ...recordKeys(),
  status: text().$type<'open' | 'closed'>().notNull().default('open'),
  cashierUserId: text().notNull(),
  closedByUserId: text(),
  openingCashCents: integer().notNull(),
  expectedCashCents: integer(),
  actualCashCents: integer(),
  differenceCents: integer(),
  salesCount: integer().notNull().default(0),
  salesTotalCents: integer().notNull().default(0),
  cashSalesCents: integer().notNull().default(0),
  notes: text(),
  openedAt: createdAt(),
  closedAt: text(),
})

/** Cash that no shift expects, such as a debt paid to the owner, as far as it explains the difference of a counted one. */
export const countedCash = sqliteTable('CountedCash', {
  ...recordKeys(),
  shiftId: text().notNull(),
  /** Of a payment, a cash transaction, a sale, return or debit note without a shift, or an online order's hand-over. */
  documentId: text().notNull(),
  /** Below zero if it went out. */
  amountCents: integer().notNull(),
})

/** The drawer: one row, "default". */
export const cashRegisters = sqliteTable('CashRegister', {
  ...recordKeys(),
  name: text().notNull(),
  isActive: flag().notNull().default(true),
})

/** The drawer from one opening to its closing. */
export const cashSessions = sqliteTable('CashSession', {
  ...recordKeys(),
  registerId: text().notNull(),
  status: text().$type<'open' | 'closed'>().notNull().default('open'),
  openedByUserId: text().notNull(),
  closedByUserId: text(),
  openingBalanceCents: integer().notNull(),
  expectedBalanceCents: integer(),
  actualBalanceCents: integer(),
  differenceCents: integer(),
  notes: text(),
  openedAt: createdAt(),
  closedAt: text(),
})

/** Cash put into the drawer or taken out of it, other than by selling. */
export const cashTransactions = sqliteTable('CashTransaction', {
  ...recordKeys(),
  sessionId: text().notNull(),
  kind: text().$type<'deposit' | 'withdrawal' | 'expense' | 'income' | 'adjustment'>().notNull(),
  /** Signed for an adjustment, the magnitude for every other kind. */
  amountCents: integer().notNull(),
  taxCents: integer().notNull().default(0),
  recoverableTaxCents: integer().notNull().default(0),
  reference: text(),
  notes: text(),
  actorUserId: text().notNull(),
  createdAt: createdAt(),
})
