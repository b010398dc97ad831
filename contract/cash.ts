/*
 * Describes the life of a cash session as its calls see it: it is opened with a balance, takes
 * movements, and is closed with the counted cash. These three writes answer with the whole
 * session, the same shape that reading one gives, so a caller can replace what it holds with the
 * answer. Status, list and report only read.
 */
import { z } from 'zod'
import {
  isoDateTimeSchema,
  moneySchema,
  pageFields,
  pageOf,
  recordIdSchema,
  signedMoneySchema,
} from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { actorSchema, basisPointsSchema, optionalText } from './shared-fields.ts'

export const cashTransactionKindSchema = z.enum(['deposit', 'withdrawal', 'expense', 'income', 'adjustment'])
export type CashTransactionKind = z.infer<typeof cashTransactionKindSchema>

/** Of a cash session and of a shift. */
export const openOrClosedSchema = z.enum(['open', 'closed'])
/**
 * The word "all" exists only for filtering; a session itself is either open or closed.
 */
export const openOrClosedFilterSchema = z.enum(['all', 'open', 'closed'])

/**
 * An opening balance of 0 is valid, but a negative one is not.
 */
const openCashSessionInputSchema = z.object({
  openingBalance: moneySchema,
  notes: optionalText(500),
})
export type OpenCashSessionInput = z.infer<typeof openCashSessionInputSchema>

/**
 * The amount may have either sign for any kind, so a withdrawal of -50 passes; only zero is
 * refused. The order of the fields decides which breach is reported first: with an amount of 0 and
 * a recovery of 12.5 basis points, the complaint is about the recovery, as it stands above the
 * amount.
 */
export const recordCashTransactionInputSchema = z.object({
  taxAmount: moneySchema.optional(),
  vatRecoveryBps: basisPointsSchema.optional(),
  sessionId: recordIdSchema,
  kind: cashTransactionKindSchema,
  amount: signedMoneySchema.refine(amount => amount !== 0, schemaText(formMessages.cashAmountMissing)),
  reference: optionalText(120),
  notes: optionalText(500),
})
export type RecordCashTransactionInput = z.infer<typeof recordCashTransactionInputSchema>

/**
 * The counted cash may be 0, for an empty drawer, but not negative. The expected balance and the
 * difference are not asked for; they appear only in the session that comes back.
 */
const closeCashSessionInputSchema = z.object({
  sessionId: recordIdSchema,
  actualBalance: moneySchema,
  notes: optionalText(500),
})
export type CloseCashSessionInput = z.infer<typeof closeCashSessionInputSchema>

/**
 * An empty query becomes status "all", page 1 and 25 sessions, so the inferred type has all three
 * fields as required.
 */
const cashSessionListQuerySchema = z.object({
  status: openOrClosedFilterSchema.default('all'),
  ...pageFields,
})
export type CashSessionListQuery = z.infer<typeof cashSessionListQuerySchema>

const safeCashRegisterSummarySchema = z.object({
  id: z.string(),
  name: z.string(),
  isActive: z.boolean(),
})

/**
 * Amounts in results are plain numbers, without the range that is set on input, so a total or
 * balance beyond that range does not make the answer invalid.
 */
const cashTransactionSummarySchema = z.object({
  id: recordIdSchema,
  kind: cashTransactionKindSchema,
  amount: z.number(),
  /** What the movement did to the drawer: negative when cash went out. */
  signedAmount: z.number(),
  reference: z.string().nullable(),
  notes: z.string().nullable(),
  actorName: z.string(),
  createdAt: isoDateTimeSchema,
})
export type CashTransactionSummary = z.infer<typeof cashTransactionSummarySchema>

/** The expected and counted balance and their difference are null while the session is open. */
const safeCashSessionSummarySchema = z.object({
  id: recordIdSchema,
  status: openOrClosedSchema,
  register: safeCashRegisterSummarySchema,
  openedBy: actorSchema,
  closedBy: actorSchema.nullable(),
  openingBalance: z.number(),
  expectedBalance: z.number().nullable(),
  actualBalance: z.number().nullable(),
  difference: z.number().nullable(),
  currentBalance: z.number(),
  notes: z.string().nullable(),
  openedAt: isoDateTimeSchema,
  closedAt: isoDateTimeSchema.nullable(),
  transactions: z.array(cashTransactionSummarySchema),
})
export type SafeCashSessionSummary = z.infer<typeof safeCashSessionSummarySchema>

/**
 * The register is there even when no session is open; then openSession is null.
 */
const cashStatusSummarySchema = z.object({
  register: safeCashRegisterSummarySchema,
  openSession: safeCashSessionSummarySchema.nullable(),
})
export type CashStatusSummary = z.infer<typeof cashStatusSummarySchema>

/**
 * Each session on a page brings its full list of movements, so the page size limits the sessions
 * but not the movements.
 */
const cashSessionListResultSchema = pageOf(safeCashSessionSummarySchema)
export type CashSessionListResult = z.infer<typeof cashSessionListResultSchema>

const cashReportSummarySchema = z.object({
  openSessionCount: z.int(),
  closedSessionCount: z.int(),
  totalDeposits: z.number(),
  totalWithdrawals: z.number(),
  totalExpenses: z.number(),
  totalIncome: z.number(),
  totalAdjustments: z.number(),
})
export type CashReportSummary = z.infer<typeof cashReportSummarySchema>

/**
 * The three writes, and no others here, set takesKey. Reading one session takes a bare id rather
 * than an object, and its check is left to the service. Status and report take no request at all.
 */
export const cashChannels = defineChannels({
  cashStatus: {
    channel: 'cash:status',
    api: 'cash.status',
    does: 'reads',
    browsers: 'signed in',
    result: cashStatusSummarySchema,
  },
  cashOpen: {
    channel: 'cash:open',
    api: 'cash.open',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: openCashSessionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashTransact: {
    channel: 'cash:transact',
    api: 'cash.transact',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: recordCashTransactionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashClose: {
    channel: 'cash:close',
    api: 'cash.close',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: closeCashSessionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashGet: {
    channel: 'cash:get',
    api: 'cash.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCashSessionSummarySchema,
  },
  cashList: {
    channel: 'cash:list',
    api: 'cash.list',
    does: 'reads',
    browsers: 'signed in',
    request: cashSessionListQuerySchema,
    result: cashSessionListResultSchema,
  },
  cashReport: {
    channel: 'cash:report',
    api: 'cash.report',
    does: 'reads',
    browsers: 'signed in',
    result: cashReportSummarySchema,
  },
})
