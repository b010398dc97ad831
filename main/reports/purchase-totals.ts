/*
 * Counts and sums the purchases and the purchase returns of a period, together with what was paid
 * for them. A period without any gives zeros throughout.
 */
import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { PurchasesReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { selectPaidCents } from '#main/procurement/index.ts'
import { purchases } from '#main/procurement/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange, purchaseWhere } from './period.ts'

/** Returns stand beside the purchases and don't lower them. */
export async function purchaseTotals(db: Db, query: ReportDateRangeQuery): Promise<PurchasesReport> {
  const { kind, totalCents } = purchases
  // Both queries share this condition, so the paid amount belongs to the same documents that are
  // counted.
  const isWanted = purchaseWhere(parseRange(query))
  const [rows, [paid]] = await db.readApart(
    db
      .select({ kind, count: sql<number>`count(*)`, totalCents: sql<number>`sum(${totalCents})` })
      .from(purchases)
      .where(isWanted)
      .groupBy(kind),
    selectPaidCents(isWanted),
  )
  // Grouping leaves at most one row for a kind, and none where the period has no such document,
  // hence the fallbacks to 0.
  const bought = rows.find(row => row.kind === 'purchase')
  const returned = rows.find(row => row.kind === 'return')
  return {
    ...query,
    purchaseCount: bought?.count ?? 0,
    returnCount: returned?.count ?? 0,
    totalPurchases: fromCents(bought?.totalCents ?? 0),
    totalReturns: fromCents(returned?.totalCents ?? 0),
    totalPaid: fromCents(paid?.cents ?? 0),
  }
}
