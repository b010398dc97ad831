/*
 * Sums up each stocktake in one row by joining its session to its lines and to the user who ran
 * it, newest first.
 */
import { between, count, desc, eq, sql } from 'drizzle-orm'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import type { StocktakingReport } from '#contract/stock-reports.ts'
import { users } from '#main/access/tables.ts'
import { lineDifference } from '#main/inventory/index.ts'
import { stocktakeLines, stocktakeSessions } from '#main/inventory/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** The stocktakes that were started in the period. What wasn't counted has no difference. */
export async function stocktaking(db: Db, query: ReportDateRangeQuery): Promise<StocktakingReport> {
  const { seq, id, label, status, actorUserId, completedAt, createdAt } = stocktakeSessions
  const { stocktakeId } = stocktakeLines
  const { from, to } = parseRange(query)
  // Both joins are left joins, so a session without lines or without a known user still appears.
  // Counting the line's `seq` then gives 0 rather than 1, and `ifnull` turns the empty sum into 0.
  // The name falls back to the user's id, then to 'unknown'. Grouping by `seq` folds the joined
  // lines back into their session.
  const [rows] = await db.readApart(
    db
      .select({
        id,
        label,
        status,
        completedAt,
        createdAt,
        actorName: sql<string>`coalesce(${users.displayName}, ${actorUserId}, 'unknown')`,
        lineCount: count(stocktakeLines.seq),
        varianceUnits: sql<number>`ifnull(sum(abs(${lineDifference})), 0)`,
      })
      .from(stocktakeSessions)
      .leftJoin(stocktakeLines, eq(stocktakeId, id))
      .leftJoin(users, eq(users.id, actorUserId))
      .where(between(createdAt, from, to))
      .groupBy(seq)
      .orderBy(desc(createdAt), desc(seq)),
  )
  return { ...query, rows }
}
