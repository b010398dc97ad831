/*
 * Combines two counts of sessions by status with one query that adds up the transactions by kind,
 * and gives the sums in riyals.
 */
import { eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { CashReportSummary, CashTransactionKind } from '#contract/cash.ts'
import { countRows, mustExist, prepared, type Reader } from '#main/runtime/index.ts'
import { cashSessions, cashTransactions } from '../tables.ts'

/**
 * SQLite's `total` gives 0 if no row has this kind, where `sum` would give null.
 */
const totalOf = (kind: CashTransactionKind) =>
  sql`total(${cashTransactions.amountCents}) FILTER (WHERE ${cashTransactions.kind} = ${kind})`.mapWith(
    fromCents,
  )

/**
 * Aggregates without a GROUP BY return one row even from an empty table, so the mustExist below
 * holds before the first transaction.
 */
const selectTotals = prepared(db =>
  db
    .select({
      totalDeposits: totalOf('deposit'),
      totalWithdrawals: totalOf('withdrawal'),
      totalExpenses: totalOf('expense'),
      totalIncome: totalOf('income'),
      totalAdjustments: totalOf('adjustment'),
    })
    .from(cashTransactions),
)

/** Over all time. The adjustments are a net; the other totals are magnitudes. */
export const cashReport = (db: Reader): CashReportSummary => ({
  openSessionCount: countRows(db, cashSessions, eq(cashSessions.status, 'open')),
  closedSessionCount: countRows(db, cashSessions, eq(cashSessions.status, 'closed')),
  ...mustExist(selectTotals.get(db)),
})
