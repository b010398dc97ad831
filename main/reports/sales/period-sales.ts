/*
 * Reports sales by day or by month of the shop's calendar. The first and last sale in the range
 * set the limits, `localSpans` cuts the time between them into spans, and the sales are then
 * summed for each span.
 */
import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { DailySalesReport, ReportDateRangeQuery, ReportTotalsSummary } from '#contract/reports.ts'
import type { Db, Reader } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type Period, parseRange, saleRangeWhere } from '../period.ts'
import { localSpans } from './local-spans.ts'
import { type SpanSales, salesBySpan } from './sales-by-span.ts'

export const dailySales = (db: Db, query: ReportDateRangeQuery) => periodSales(db, query, 'day')
export const monthlySales = (db: Db, query: ReportDateRangeQuery) => periodSales(db, query, 'month')

async function periodSales(
  db: Db,
  query: ReportDateRangeQuery,
  unit: 'day' | 'month',
): Promise<DailySalesReport> {
  const { first, last } = firstAndLastSale(db, parseRange(query))
  // A range without sales has no spans. Sales from 30 January to 2 March give three months,
  // however wide the range that was asked for.
  const spans = first && last ? localSpans(unit, new Date(first), new Date(last)) : []
  const [rows] = await db.readApart(salesBySpan(spans))
  return {
    ...query,
    rows: rows.map(row => ({ period: row.period, ...figuresOf([row]) })),
    totals: figuresOf(rows),
  }
}

/** A range may reach over centuries, but only the days between its sales need counting. */
function firstAndLastSale(db: Reader, period: Period): { first: string | null; last: string | null } {
  // Used in two separate subqueries, because SQLite can take a lone min or max straight from a
  // fitting index, but not both in one SELECT. Without sales both are null.
  const sold = sql`FROM ${sales} WHERE ${saleRangeWhere(period)}`
  return db.get(sql`
    SELECT (SELECT min(${sales.completedAt}) ${sold}) AS "first", (SELECT max(${sales.completedAt}) ${sold}) AS "last"`)
}

/**
 * Serves a single row as well as the totals, which are thus summed in cents and not from converted
 * amounts. Gross contains the VAT: 11.50 with 1.50 of tax is 10.00 net.
 */
function figuresOf(rows: readonly SpanSales[]): ReportTotalsSummary {
  const grossCents = sumOf(rows, row => row.grossCents)
  const taxCents = sumOf(rows, row => row.taxCents)
  return {
    saleCount: sumOf(rows, row => row.saleCount),
    returnCount: sumOf(rows, row => row.returnCount),
    grossSales: fromCents(grossCents),
    netSales: fromCents(grossCents - taxCents),
    tax: fromCents(taxCents),
  }
}
