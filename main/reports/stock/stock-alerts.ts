import { sql } from 'drizzle-orm'
import type { DashboardSummary } from '#contract/dashboard.ts'
import { productBatches, stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import { endOfExpiryWarning } from '#main/settings/index.ts'

/** What has run out is no longer low. */
export const IS_LOW = sql`${stockBalances.quantityOnHand} BETWEEN 1 AND ${products.minStock}`

/** One row: the active products that run low, and those with stock that expires within the warning days. */
export function stockAlerts(db: Reader, now: string) {
  const { quantityOnHand, condition, expiresAt } = productBatches
  const soon = endOfExpiryWarning(db, now)
  return sql<DashboardSummary['alerts']>`
    SELECT (
      SELECT count(*) FROM ${products} JOIN ${stockBalances} ON ${stockBalances.productId} = ${products.id}
      WHERE ${products.isActive} AND ${IS_LOW}
    ) AS "lowStockCount", (
      SELECT count(DISTINCT ${productBatches.productId}) FROM ${productBatches}
      WHERE ${quantityOnHand} > 0 AND ${condition} <> 'expired' AND ${expiresAt} BETWEEN ${now} AND ${soon}
    ) AS "expiringProductCount"`
}
