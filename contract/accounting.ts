/*
 * Holds the checks that accounting requests share, such as dates, amounts, ids and fiscal years,
 * and describes the channels for accounts, the journal, the statements and the state of the books.
 * The entry and period contracts import the shared checks from here, so a changed bound reaches
 * them too. The result types are imported as types only and leave nothing at run time to check an
 * answer with. The texts for refused dates and years come from the messages folder, not from the
 * translation table beside this code.
 */
import { z } from 'zod'
import type {
  AccountingStatus,
  AccountSummary,
  IntegrityReport,
  JournalPage,
  PostingFailureSummary,
  PostingOutcome,
} from './accounting-results.ts'
import type {
  AccountLedger,
  AgingReport,
  BalanceSheet,
  CashFlow,
  IncomeStatement,
  TrialBalance,
  VatReturn,
} from './accounting-statements.ts'
import { defineChannels, typed } from './channel.ts'
import { accountingMessages } from './messages/accounting-messages.ts'
import { schemaText } from './messages/schema-texts.ts'

/** The ledger's own bound: it is wider than that of a sale or a purchase. */
export const money = z.number().min(0).max(1_000_000_000)

// The date parser alone reads 30 February as 2 March.
const isDate = (text: string) => z.regexes.date.test(text.slice(0, 10)) && !Number.isNaN(Date.parse(text))
/**
 * Takes a plain date or one with a time, and passes the text on unchanged. isDate holds the first
 * ten characters against the calendar and then parses the whole: '2026-02-30T09:30:00Z' fails the
 * first step, '2026-03-01T25:00:00Z' the second. Texts of 8 or 9 characters pass the length check
 * but still fail as dates, because the calendar pattern needs ten.
 */
export const isoDate = z.string().min(8).max(40).refine(isDate, schemaText(accountingMessages.dateInvalid))

/** Of an account, an entry, a line, an asset or a cost centre. */
export const ledgerIdSchema = z.string().min(1)
/**
 * Given to all three checks below, so that a fraction, a year before 2000 and one after 2100 are
 * refused in the same words.
 */
const yearInvalid = schemaText(accountingMessages.yearInvalid)
export const fiscalYearSchema = z.int(yearInvalid).min(2000, yearInvalid).max(2100, yearInvalid)

/**
 * Both amounts are required, so a shop that starts with nothing sends 0.
 */
const enableAccountingInputSchema = z.object({ openingCash: money, openingBank: money })
export type EnableAccountingInput = z.infer<typeof enableAccountingInputSchema>

/**
 * Trimmed first, then measured: blanks alone are refused, and blanks around a name don't count
 * towards the 120.
 */
const accountName = z.string().trim().min(1).max(120)

/**
 * The code stays a text, so '0110' keeps its leading zero and differs from '110'. It isn't
 * trimmed, and a blank or line break around it is refused. The same range of 3 to 10 digits is
 * written out in a refusal message of the books, which has to follow any change here.
 */
export const createAccountInputSchema = z.object({
  code: z.string().regex(/^[0-9]{3,10}$/),
  nameAr: accountName,
  nameEn: accountName,
  type: z.enum(['asset', 'liability', 'equity', 'revenue', 'expense']),
  parentId: ledgerIdSchema.nullish(),
})
export type CreateAccountInput = z.infer<typeof createAccountInputSchema>

/**
 * Absent fields may be left out but not sent as null, unlike the parent when an account is
 * created. Code and type aren't part of this request, and z.object drops keys it doesn't know, so
 * sending them has no effect.
 */
const updateAccountInputSchema = z.object({
  id: ledgerIdSchema,
  nameAr: accountName.optional(),
  nameEn: accountName.optional(),
  isActive: z.boolean().optional(),
})
export type UpdateAccountInput = z.infer<typeof updateAccountInputSchema>

/** An absent bound leaves that side of the period open. */
export const rangeQuerySchema = z.object({ from: isoDate.optional(), to: isoDate.optional() })
export type RangeQuery = z.infer<typeof rangeQuerySchema>

/**
 * Adds filters and paging to the shared period. The source type is any text of up to 40
 * characters, not checked against the known sources. Pages count from 1 with at most 200 entries
 * each, and no default is set here for a page or size left out.
 */
const journalQuerySchema = rangeQuerySchema.extend({
  sourceType: z.string().max(40).optional(),
  accountId: z.string().max(60).optional(),
  page: z.int().min(1).optional(),
  pageSize: z.int().min(1).max(200).optional(),
})
export type JournalQuery = z.infer<typeof journalQuerySchema>

/**
 * The account is required, so unlike the other queries built on the period this one can't be left
 * empty.
 */
const ledgerQuerySchema = rangeQuerySchema.extend({ accountId: ledgerIdSchema })

const balanceSheetQuerySchema = z.object({ asOf: isoDate.optional() })

const agingQuerySchema = z.object({
  kind: z.enum(['customer', 'supplier']),
  asOf: isoDate.optional(),
})

/**
 * Channels with "absent: {}" are those whose schema also accepts an empty object, because all of
 * its fields are optional. The ledger needs an account and the aging report a kind, so neither has
 * it; adding a required field to one of the other queries would make its empty object invalid.
 * Reconcile writes although it takes no request, and the ledger is the one channel here marked as
 * answered in pieces.
 */
export const accountingChannels = defineChannels({
  accountingStatus: {
    channel: 'accounting:status',
    api: 'accounting.status',
    does: 'reads',
    browsers: 'signed in',
    result: typed<AccountingStatus>(),
  },
  accountingEnable: {
    channel: 'accounting:enable',
    api: 'accounting.enable',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: enableAccountingInputSchema,
    result: typed<AccountingStatus>(),
  },
  accountingAccounts: {
    channel: 'accounting:accounts',
    api: 'accounting.accounts',
    does: 'reads',
    browsers: 'signed in',
    result: typed<AccountSummary[]>(),
  },
  accountingCreateAccount: {
    channel: 'accounting:create-account',
    api: 'accounting.createAccount',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: createAccountInputSchema,
    result: typed<AccountSummary>(),
  },
  accountingUpdateAccount: {
    channel: 'accounting:update-account',
    api: 'accounting.updateAccount',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: updateAccountInputSchema,
    result: typed<AccountSummary>(),
  },
  accountingJournal: {
    channel: 'accounting:journal',
    api: 'accounting.journal',
    does: 'reads',
    browsers: 'signed in',
    request: journalQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<JournalPage>(),
  },
  accountingTrialBalance: {
    channel: 'accounting:trial-balance',
    api: 'accounting.trialBalance',
    does: 'reads',
    browsers: 'signed in',
    request: rangeQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<TrialBalance>(),
  },
  accountingLedger: {
    channel: 'accounting:ledger',
    api: 'accounting.ledger',
    does: 'reads',
    browsers: 'signed in',
    request: ledgerQuerySchema,
    result: typed<AccountLedger>(),
    answeredInPieces: true,
  },
  accountingIntegrity: {
    channel: 'accounting:integrity',
    api: 'accounting.integrity',
    does: 'reads',
    browsers: 'signed in',
    result: typed<IntegrityReport>(),
  },
  accountingFailures: {
    channel: 'accounting:failures',
    api: 'accounting.failures',
    does: 'reads',
    browsers: 'signed in',
    result: typed<PostingFailureSummary[]>(),
  },
  accountingReconcile: {
    channel: 'accounting:reconcile',
    api: 'accounting.reconcile',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    result: typed<PostingOutcome>(),
  },
  accountingIncomeStatement: {
    channel: 'accounting:income-statement',
    api: 'accounting.incomeStatement',
    does: 'reads',
    browsers: 'signed in',
    request: rangeQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<IncomeStatement>(),
  },
  accountingBalanceSheet: {
    channel: 'accounting:balance-sheet',
    api: 'accounting.balanceSheet',
    does: 'reads',
    browsers: 'signed in',
    request: balanceSheetQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<BalanceSheet>(),
  },
  accountingVatReturn: {
    channel: 'accounting:vat-return',
    api: 'accounting.vatReturn',
    does: 'reads',
    browsers: 'signed in',
    request: rangeQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<VatReturn>(),
  },
  accountingAging: {
    channel: 'accounting:aging',
    api: 'accounting.aging',
    does: 'reads',
    browsers: 'signed in',
    request: agingQuerySchema,
    result: typed<AgingReport>(),
  },
  accountingCashFlow: {
    channel: 'accounting:cash-flow',
    api: 'accounting.cashFlow',
    does: 'reads',
    browsers: 'signed in',
    request: rangeQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<CashFlow>(),
  },
})
