/*
 * Sums what was sold and returned in a period, by product or by category. Both reports build on
 * `soldProducts`, which works out the figures for each product; the category query groups these
 * once more. The queries return their rows in the order of first sale, and the reports then sort
 * them by revenue.
 */
import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { ReportDateRangeQuery, SalesByCategoryReport, SalesByProductReport } from '#contract/reports.ts'
import { documentSign } from '#main/cashdesk/index.ts'
import { categories, products } from '#main/catalog/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { saleLineItems, sales } from '#main/sales/tables.ts'
import { type Period, parseRange, saleRangeWhere } from '../period.ts'
import { reportedName } from './reported-name.ts'

interface SoldFigures {
  readonly quantitySold: number
  /**
   * Counted as a positive number; the net quantity is sold less returned.
   */
  readonly quantityReturned: number
  /** Without VAT and less what came back. */
  readonly revenueCents: number
}

export interface ProductSales extends SoldFigures {
  readonly productId: string
  readonly productSku: string
  readonly productName: string
}

interface CategorySales extends SoldFigures {
  /**
   * Null gathers the products without a category and those that are no longer in the catalog.
   */
  readonly categoryId: string | null
  readonly categoryName: string
}

/**
 * A debit note changes the revenue but neither quantity: one of 0.23 with VAT adds 0.20 and no
 * piece. CROSS JOIN makes SQLite go through the sales of the period first and look up their lines,
 * instead of starting from the lines. "firstLine" later supplies the name and the order.
 */
const soldProducts = (period: Period) => sql`
  SELECT ${saleLineItems.productId} AS "productId",
    sum(iif(${sales.kind} = 'sale', ${saleLineItems.quantity}, 0)) AS "quantitySold",
    sum(iif(${sales.kind} = 'return', ${saleLineItems.quantity}, 0)) AS "quantityReturned",
    sum(${documentSign} * (${saleLineItems.lineTotalCents} - ${saleLineItems.taxCents})) AS "revenueCents",
    min(${saleLineItems.seq}) AS "firstLine"
  FROM ${sales} CROSS JOIN ${saleLineItems} ON ${saleLineItems.saleId} = ${sales.id}
  WHERE ${saleRangeWhere(period)}
  GROUP BY ${saleLineItems.productId}`

/** Named as on the first line that sold it; in the order of these lines. */
export const productSales = (period: Period) => sql<ProductSales>`
  SELECT "sold"."productId", "productSku", ${reportedName} AS "productName",
    "quantitySold", "quantityReturned", "revenueCents"
  FROM (${soldProducts(period)}) AS "sold" JOIN ${saleLineItems} ON ${saleLineItems.seq} = "firstLine"
  ORDER BY "firstLine"`

/**
 * Highest first. The sort is stable, so equal revenues stay in the order of first sale.
 */
export const byRevenue = (a: SoldFigures, b: SoldFigures): number => b.revenueCents - a.revenueCents

/** By the categories in which the products stand today. */
const categorySales = (period: Period) => sql<CategorySales>`
  SELECT ${categories.id} AS "categoryId", ifnull(${categories.name}, 'Uncategorized') AS "categoryName",
    sum("quantitySold") AS "quantitySold", sum("quantityReturned") AS "quantityReturned",
    sum("revenueCents") AS "revenueCents"
  FROM (${soldProducts(period)}) AS "sold"
  LEFT JOIN ${products} ON ${products.id} = "sold"."productId"
  LEFT JOIN ${categories} ON ${categories.id} = ${products.categoryId}
  GROUP BY ${categories.id}
  ORDER BY min("firstLine")`

/**
 * Swaps the cents for `netRevenue` and passes the other fields on as they are, so one function
 * serves products and categories.
 */
const inRiyals = <Row extends SoldFigures>({ revenueCents, ...row }: Row) => ({
  ...row,
  netRevenue: fromCents(revenueCents),
})

export async function salesByProduct(db: Db, query: ReportDateRangeQuery): Promise<SalesByProductReport> {
  const [rows] = await db.readApart(productSales(parseRange(query)))
  // Sorting comes before the conversion, because `byRevenue` compares the cents that `inRiyals`
  // removes.
  return { ...query, rows: rows.sort(byRevenue).map(inRiyals) }
}

export async function salesByCategory(db: Db, query: ReportDateRangeQuery): Promise<SalesByCategoryReport> {
  const [rows] = await db.readApart(categorySales(parseRange(query)))
  return { ...query, rows: rows.sort(byRevenue).map(inRiyals) }
}
