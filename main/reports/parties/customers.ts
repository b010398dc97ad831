/*
 * Puts two time frames into one report: figures as they stand now, which ignore the query, and
 * sums limited to its range. Three queries of one row each go through a single readApart call.
 */
import { and, between, eq, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { CustomersReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { selectCustomerFigures } from '#main/sales/index.ts'
import { customerPayments, sales } from '#main/sales/tables.ts'
import { parseRange, saleRangeWhere } from '../period.ts'

/** What customers owe now, and what they bought on credit and paid in the period. */
export async function customers(db: Db, query: ReportDateRangeQuery): Promise<CustomersReport> {
  const period = parseRange(query)
  const { amountCents, createdAt } = customerPayments
  // saleRangeWhere also lets credit and debit notes through, so kind is narrowed to sales. They
  // count with their full total, whatever was paid on them. total() gives 0 when nothing matches.
  const [[figures], [sold], [paid]] = await db.readApart(
    selectCustomerFigures(db),
    db
      .select({ cents: sql<number>`total(${sales.totalCents})` })
      .from(sales)
      .where(and(saleRangeWhere(period), eq(sales.kind, 'sale'), eq(sales.saleType, 'credit'))),
    db
      .select({ cents: sql<number>`total(${amountCents})` })
      .from(customerPayments)
      .where(between(createdAt, period.from, period.to)),
  )
  // Taken out of the spread, so that the debt is returned once, converted, as totalOutstanding.
  const { outstandingCents, ...counts } = mustExist(figures)
  return {
    ...query,
    ...counts,
    totalOutstanding: fromCents(outstandingCents),
    creditSalesTotal: fromCents(mustExist(sold).cents),
    paymentsTotal: fromCents(mustExist(paid).cents),
  }
}
