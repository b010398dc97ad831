import { type SQL, sql } from 'drizzle-orm'
import { documentSign } from '#main/cashdesk/index.ts'
import { products } from '#main/catalog/tables.ts'
import { type Period, reportedName, saleRangeWhere } from '#main/reports/index.ts'
import { saleLineItems, sales } from '#main/sales/tables.ts'
import type { PosSyncTopProduct } from '../shop-views.ts'

// a debit note only charges more for goods that were counted with their sale
const soldProducts = (period: Period): SQL => sql`
  SELECT ${saleLineItems.productId} AS "id",
    sum(iif(${sales.kind} = 'debit', 0, ${documentSign} * ${saleLineItems.quantity})) AS "qty",
    sum(${documentSign} * ${saleLineItems.lineTotalCents}) AS "revenueCents",
    sum(${documentSign} * ${saleLineItems.taxCents}) AS "taxCents",
    min(${saleLineItems.seq}) AS "firstLine"
  FROM ${sales} CROSS JOIN ${saleLineItems} ON ${saleLineItems.saleId} = ${sales.id}
  WHERE ${saleRangeWhere(period)}
  GROUP BY 1`

/** By what they brought in, with VAT. */
export const topProducts = (period: Period) => sql<PosSyncTopProduct>`
  SELECT "sold"."id", ${reportedName} AS "name", "qty", "revenueCents"
  FROM (${soldProducts(period)}) AS "sold" JOIN ${saleLineItems} ON ${saleLineItems.seq} = "firstLine"
  WHERE "qty" <> 0
  ORDER BY "revenueCents" DESC, "firstLine" LIMIT 5`

/** At the products' purchase prices of today. */
export const soldAtProfit = (period: Period) => sql<{ readonly profitCents: number }>`
  SELECT ifnull(sum("revenueCents" - "sold"."taxCents" - "qty" * ${products.purchasePriceCents}), 0) AS "profitCents"
  FROM (${soldProducts(period)}) AS "sold" JOIN ${products} ON ${products.id} = "sold"."id"`
