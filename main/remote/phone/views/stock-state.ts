import { type SQL, sql } from 'drizzle-orm'
import { productBatches, stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { IS_LOW } from '#main/reports/index.ts'

const SOON_MS = 7 * 86_400_000

/** The active products with their balances, for a FROM. One that never had stock has none. */
export const STOCKED_PRODUCTS = sql`${products}
  LEFT JOIN ${stockBalances} ON ${stockBalances.productId} = ${products.id} WHERE ${products.isActive}`

export const IS_OUT = sql`ifnull(${stockBalances.quantityOnHand}, 0) <= 0`

/** The batches with stock that expires within a week. */
export const expiresSoon = (now: Date): SQL => sql`${productBatches.quantityOnHand} > 0
  AND ${productBatches.expiresAt} > ${now.toISOString()}
  AND ${productBatches.expiresAt} <= ${new Date(now.getTime() + SOON_MS).toISOString()}`

export const stockCounts = (now: Date) => sql<{
  readonly lowStockCount: number
  readonly outOfStockCount: number
  readonly expiringCount: number
}>`
  SELECT count(*) FILTER (WHERE ${IS_LOW}) AS "lowStockCount",
    count(*) FILTER (WHERE ${IS_OUT}) AS "outOfStockCount",
    (SELECT count(DISTINCT ${productBatches.productId}) FROM ${productBatches} WHERE ${expiresSoon(now)})
      AS "expiringCount"
  FROM ${STOCKED_PRODUCTS}`
