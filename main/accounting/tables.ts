import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { AttachmentInput } from '#contract/accounting-entries.ts'
import type { AccountType, AssetStatus, EntrySource, PartyType } from '#contract/accounting-results.ts'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

/** One row, "default". */
export const accountingSettings = sqliteTable('AccountingSettings', {
  ...recordKeys(),
  enabled: flag().notNull().default(false),
  /** From this moment on, documents are posted; what was before it stands in the opening entry. */
  cutoverAt: text(),
  /** No entry may be dated on or before this moment. */
  lockedThrough: text(),
  /** The last year that was closed, and with it all before. Closing its months alone doesn't do that. */
  closedYear: integer(),
  /** Of automatic postings. */
  defaultCostCenterId: text(),
})

export const accounts = sqliteTable('Account', {
  ...recordKeys(),
  code: text().notNull(),
  nameAr: text().notNull(),
  nameEn: text().notNull(),
  type: text().$type<AccountType>().notNull(),
  normalSide: text().$type<'debit' | 'credit'>().notNull(),
  parentId: text(),
  /** By which automatic postings find the account. */
  systemKey: text(),
  /** False for headings. */
  isPostable: flag().notNull().default(true),
  isSystem: flag().notNull().default(false),
  isActive: flag().notNull().default(true),
})

export const costCenters = sqliteTable('CostCenter', {
  ...recordKeys(),
  code: text().notNull(),
  name: text().notNull(),
  isActive: flag().notNull().default(true),
})

/** Written once and never changed, but for `reversedById`. */
export const journalEntries = sqliteTable('JournalEntry', {
  ...recordKeys(),
  number: integer().notNull(),
  entryDate: text().notNull(),
  description: text().notNull(),
  sourceType: text().$type<EntrySource>().notNull(),
  /** Null for a manual entry. */
  sourceId: text(),
  reversesId: text(),
  reversedById: text(),
  /** Null for an automatic posting. */
  createdByUserId: text(),
  reference: text(),
  /** It closes a year or settles VAT of other periods, or reverses that: what a period owes is summed up without it. */
  isSettlement: flag().notNull().default(false),
})

export const journalLines = sqliteTable('JournalLine', {
  ...recordKeys(),
  entryId: text().notNull(),
  accountId: text().notNull(),
  /** The entry's. */
  entryDate: text().notNull(),
  debitCents: integer().notNull(),
  creditCents: integer().notNull(),
  memo: text(),
  partyType: text().$type<PartyType>(),
  partyId: text(),
  costCenterId: text(),
})

/** The invoice of an entry. */
export const journalAttachments = sqliteTable('JournalAttachment', {
  ...recordKeys(),
  entryId: text().notNull(),
  fileName: text().notNull(),
  mimeType: text().$type<AttachmentInput['mimeType']>().notNull(),
  sizeBytes: integer().notNull(),
  createdByUserId: text(),
  /** In Base64. */
  data: text().notNull(),
})

/** A document whose posting has failed, until it is posted. */
export const postingFailures = sqliteTable('AccountingPostingFailure', {
  ...recordKeys(),
  sourceType: text().$type<EntrySource>().notNull(),
  sourceId: text().notNull(),
  error: text().notNull(),
  attempts: integer().notNull().default(1),
  updatedAt: updatedAt(),
})

/** The documents that wait for their entry, by their own ids. Triggers write the rows. */
export const pendingPostings = sqliteTable('PendingPosting', {
  ...recordKeys(),
  /** The order in which a pass takes them: sales, purchases, payments by customers and to suppliers, cash, shifts. */
  step: integer().notNull(),
  sourceType: text().$type<EntrySource>().notNull(),
  documentDate: text().notNull(),
})

export const periodCloses = sqliteTable('AccountingPeriodClose', {
  ...recordKeys(),
  year: integer().notNull(),
  month: integer().notNull(),
  closedByUserId: text(),
  closedAt: createdAt(),
  reopenedAt: text(),
  reopenedByUserId: text(),
  reopenReason: text(),
})

export const fixedAssets = sqliteTable('FixedAsset', {
  ...recordKeys(),
  name: text().notNull(),
  /** Without VAT. */
  costCents: integer().notNull(),
  /** What is left of it at the end of its life. */
  salvageCents: integer().notNull(),
  usefulLifeMonths: integer().notNull(),
  purchaseDate: text().notNull(),
  fundedFrom: text().$type<'cash' | 'bank' | 'opening'>().notNull(),
  depreciatedMonths: integer().notNull(),
  accumulatedCents: integer().notNull(),
  status: text().$type<AssetStatus>().notNull(),
  createdAt: createdAt(),
})

/** An accepted statement. */
export const bankReconciliations = sqliteTable('BankReconciliation', {
  ...recordKeys(),
  accountId: text().notNull(),
  statementDate: text().notNull(),
  statementBalanceCents: integer().notNull(),
  createdByUserId: text(),
  createdAt: createdAt(),
})

/** A journal line that a statement has cleared. */
export const reconciliationMarks = sqliteTable('ReconciliationMark', {
  ...recordKeys(),
  journalLineId: text().notNull(),
  reconciliationId: text().notNull(),
})

export const budgets = sqliteTable('Budget', {
  ...recordKeys(),
  year: integer().notNull(),
  /** 0 for the whole year. */
  month: integer().notNull(),
  accountId: text().notNull(),
  /** What is to be earned or spent. */
  amountCents: integer().notNull(),
})
