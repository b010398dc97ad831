/*
 * Groups a period's sales documents by the user who made them. SQLite does the grouping, naming
 * and sorting, and the report only converts cents and keeps the order of the rows.
 */
import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { ReportDateRangeQuery, SalesByCashierReport } from '#contract/reports.ts'
import { users } from '#main/access/tables.ts'
import { documentSign } from '#main/cashdesk/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type Period, parseRange, saleRangeWhere } from '../period.ts'

export interface CashierSales {
  readonly cashierId: string
  /** The id, where there is no such user any more. */
  readonly cashierName: string
  /**
   * Everything but returns, so a debit note counts here too.
   */
  readonly saleCount: number
  readonly returnCount: number
  /**
   * Without VAT. Returns lower it, so a cashier who only took goods back ends below zero.
   */
  readonly netCents: number
  readonly taxCents: number
}

/** Who sold the most comes first. */
export const cashierSales = (period: Period) => sql<CashierSales>`
  SELECT "sold".*, ifnull(${users.displayName}, "cashierId") AS "cashierName"
  FROM (
    SELECT ${sales.cashierUserId} AS "cashierId",
      count(*) FILTER (WHERE ${sales.kind} <> 'return') AS "saleCount",
      count(*) FILTER (WHERE ${sales.kind} = 'return') AS "returnCount",
      sum(${documentSign} * (${sales.totalCents} - ${sales.taxCents})) AS "netCents",
      sum(${documentSign} * ${sales.taxCents}) AS "taxCents",
      min(${sales.seq}) AS "firstSale"
    FROM ${sales} WHERE ${saleRangeWhere(period)}
    GROUP BY 1
  ) AS "sold" LEFT JOIN ${users} ON ${users.id} = "cashierId"
  ORDER BY "netCents" DESC, "firstSale"`

/**
 * The query also yields "firstSale", which settles ties between equal amounts. Picking the fields
 * by name keeps it out of the report.
 */
export async function salesByCashier(db: Db, query: ReportDateRangeQuery): Promise<SalesByCashierReport> {
  const [rows] = await db.readApart(cashierSales(parseRange(query)))
  return {
    ...query,
    rows: rows.map(({ netCents, taxCents, cashierId, cashierName, saleCount, returnCount }) => ({
      cashierId,
      cashierName,
      saleCount,
      returnCount,
      netSales: fromCents(netCents),
      tax: fromCents(taxCents),
    })),
  }
}
