/*
 * Lists the expenses of a period less their recoverable tax, and totals them. The total is added
 * up in cents from the very rows that are returned, so list and total cannot disagree.
 */
import { and, between, desc, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { ExpensesReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { users } from '#main/access/tables.ts'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** Newest first. */
export async function expenses(db: Db, query: ReportDateRangeQuery): Promise<ExpensesReport> {
  const { from, to } = parseRange(query)
  const { seq, id, kind, amountCents, recoverableTaxCents, reference, notes, actorUserId, createdAt } =
    cashTransactions
  // An expense of 2.30 with 0.30 recoverable gives 230 − 30 = 200 cents. The left join keeps rows
  // whose actor has no user record, and these show the actor's id instead of a name. Rows of the
  // same createdAt are ordered by seq.
  const [rows] = await db.readApart(
    db
      .select({
        id,
        reference,
        notes,
        createdAt,
        netCents: sql<number>`${amountCents} - ${recoverableTaxCents}`,
        actorName: sql<string>`ifnull(${users.displayName}, ${actorUserId})`,
      })
      .from(cashTransactions)
      .leftJoin(users, eq(users.id, actorUserId))
      .where(and(eq(kind, 'expense'), between(createdAt, from, to)))
      .orderBy(desc(createdAt), desc(seq)),
  )
  return {
    ...query,
    totalExpenses: fromCents(sumOf(rows, row => row.netCents)),
    rows: rows.map(({ netCents, ...row }) => ({ ...row, amount: fromCents(netCents) })),
  }
}
