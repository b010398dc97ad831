/*
 * Combines the suppliers' present figures, which take no period, with purchases and payments
 * limited to the query's range. The three queries share one readApart call and yield a row each,
 * from which the report is put together.
 */
import { and, between, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { SuppliersReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { selectSupplierFigures } from '#main/procurement/index.ts'
import { purchases, supplierPayments } from '#main/procurement/tables.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { parseRange, purchaseWhere } from '../period.ts'

/** What the shop owes its suppliers now, and what it bought and paid in the period. */
export async function suppliers(db: Db, query: ReportDateRangeQuery): Promise<SuppliersReport> {
  const period = parseRange(query)
  const { amountCents, createdAt } = supplierPayments
  // Purchases are dated by completion and payments by creation, so a purchase and its payment can
  // fall into different periods. The kind filter keeps out other completed documents, such as
  // returns, and total() gives 0 for an empty period.
  const [[figures], [bought], [paid]] = await db.readApart(
    selectSupplierFigures(db),
    db
      .select({ cents: sql<number>`total(${purchases.totalCents})` })
      .from(purchases)
      .where(and(purchaseWhere(period), eq(purchases.kind, 'purchase'))),
    db
      .select({ cents: sql<number>`total(${amountCents})` })
      .from(supplierPayments)
      .where(between(createdAt, period.from, period.to)),
  )
  // The remaining figures pass through unchanged; only the debt needs converting from cents.
  const { outstandingCents, ...counts } = mustExist(figures)
  return {
    ...query,
    ...counts,
    totalOutstanding: fromCents(outstandingCents),
    purchaseTotal: fromCents(mustExist(bought).cents),
    paymentTotal: fromCents(mustExist(paid).cents),
  }
}
