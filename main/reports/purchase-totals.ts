import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { PurchasesReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { purchases } from '#main/procurement/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange, purchaseWhere } from './period.ts'

/** Returns stand beside the purchases and don't lower them. */
export async function purchaseTotals(db: Db, query: ReportDateRangeQuery): Promise<PurchasesReport> {
  const { kind, totalCents, amountPaidCents } = purchases
  const [rows] = await db.readApart(
    db
      .select({
        kind,
        count: sql<number>`count(*)`,
        totalCents: sql<number>`sum(${totalCents})`,
        paidCents: sql<number>`sum(${amountPaidCents})`,
      })
      .from(purchases)
      .where(purchaseWhere(parseRange(query)))
      .groupBy(kind),
  )
  const bought = rows.find(row => row.kind === 'purchase')
  const returned = rows.find(row => row.kind === 'return')
  return {
    ...query,
    purchaseCount: bought?.count ?? 0,
    returnCount: returned?.count ?? 0,
    totalPurchases: fromCents(bought?.totalCents ?? 0),
    totalReturns: fromCents(returned?.totalCents ?? 0),
    totalPaid: fromCents((bought?.paidCents ?? 0) + (returned?.paidCents ?? 0)),
  }
}
