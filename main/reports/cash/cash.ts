/*
 * Reads the sessions and the movements with two queries in one readApart call, then spreads the
 * movement sums over the report's fields by kind. The two are filtered by different times,
 * openedAt and createdAt, so a movement counts even while its session is still open.
 */
import { and, between, count, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { CashPeriodReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { cashSessions, cashTransactions } from '#main/cashdesk/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** The drawer sessions that were opened in the period and are closed, and the cash moved in it, VAT included. */
export async function cash(db: Db, query: ReportDateRangeQuery): Promise<CashPeriodReport> {
  const { from, to } = parseRange(query)
  const { status, openedAt, differenceCents } = cashSessions
  const { kind, amountCents, createdAt } = cashTransactions
  // The first query has no grouping and gives one row even if nothing matches, with total()
  // yielding 0 where sum() would yield null.
  const [[sessions], moved] = await db.readApart(
    db
      .select({ count: count(), differenceCents: sql<number>`total(${differenceCents})` })
      .from(cashSessions)
      .where(and(eq(status, 'closed'), between(openedAt, from, to))),
    db
      .select({ kind, cents: sql<number>`sum(${amountCents})` })
      .from(cashTransactions)
      .where(between(createdAt, from, to))
      .groupBy(kind),
  )
  // The grouped query has a row only for kinds that occurred; the others count as 0.
  const totalOf = (wanted: (typeof moved)[number]['kind']) =>
    fromCents(moved.find(row => row.kind === wanted)?.cents ?? 0)
  return {
    ...query,
    sessionCount: sessions?.count ?? 0,
    totalDeposits: totalOf('deposit'),
    totalWithdrawals: totalOf('withdrawal'),
    totalExpenses: totalOf('expense'),
    totalIncome: totalOf('income'),
    totalAdjustments: totalOf('adjustment'),
    totalDifference: fromCents(sessions?.differenceCents ?? 0),
  }
}
