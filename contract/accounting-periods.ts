/*
 * Describes how periods of the books are locked, closed and reopened, and how the closed months
 * are listed. The schemas check each request by itself: whether a month is over or already closed
 * can't be seen from them. Locking, closing a month and reopening one all answer with the new
 * accounting status, whereas closing a year answers with its own outcome.
 */
import { z } from 'zod'
import { fiscalYearSchema, isoDate } from './accounting.ts'
import type { AccountingStatus, MonthCloseSummary, YearCloseOutcome } from './accounting-results.ts'
import { defineChannels, typed } from './channel.ts'

/** The day itself is locked as well. */
const lockPeriodInputSchema = z.object({ through: isoDate })
export type LockPeriodInput = z.infer<typeof lockPeriodInputSchema>

const closeYearInputSchema = z.object({ year: fiscalYearSchema })
export type CloseYearInput = z.infer<typeof closeYearInputSchema>

/**
 * Months count from 1, not from 0 as in a JavaScript Date: December is 12.
 */
const closeMonthInputSchema = z.object({ year: fiscalYearSchema, month: z.int().min(1).max(12) })
export type CloseMonthInput = z.infer<typeof closeMonthInputSchema>

/** Names no month: the latest closed one is reopened. */
const reopenMonthInputSchema = z.object({ reason: z.string().trim().min(3).max(300) })
/**
 * The reason is trimmed before it is measured, so ' ok ' counts as two characters and is refused.
 */
export type ReopenMonthInput = z.infer<typeof reopenMonthInputSchema>

/**
 * Locking a period is the one write here without takesKey. Listing the month closes takes no
 * request.
 */
export const accountingPeriodsChannels = defineChannels({
  accountingLockPeriod: {
    channel: 'accounting:lock-period',
    api: 'accounting.lockPeriod',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: lockPeriodInputSchema,
    result: typed<AccountingStatus>(),
  },
  accountingCloseYear: {
    channel: 'accounting:close-year',
    api: 'accounting.closeYear',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: closeYearInputSchema,
    result: typed<YearCloseOutcome>(),
  },
  accountingCloseMonth: {
    channel: 'accounting:close-month',
    api: 'accounting.closeMonth',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: closeMonthInputSchema,
    result: typed<AccountingStatus>(),
  },
  accountingReopenMonth: {
    channel: 'accounting:reopen-month',
    api: 'accounting.reopenMonth',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: reopenMonthInputSchema,
    result: typed<AccountingStatus>(),
  },
  accountingMonthCloses: {
    channel: 'accounting:month-closes',
    api: 'accounting.monthCloses',
    does: 'reads',
    browsers: 'signed in',
    result: typed<MonthCloseSummary[]>(),
  },
})
