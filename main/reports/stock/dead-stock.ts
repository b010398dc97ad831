import { sql } from 'drizzle-orm'
import type { DeadStockReport, DeadStockReportQuery } from '#contract/stock-reports.ts'
import { inventoryMovements, stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { type Db, nowMs } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'

const DAY_MS = 86_400_000

/** From the product's newest movement backwards: a few rows of each product, and not every line ever sold. */
const LAST_SOLD_AT = sql`
  SELECT ${sales.completedAt}
  FROM ${inventoryMovements} INDEXED BY "InventoryMovement_productId_createdAt_idx"
  CROSS JOIN ${sales} ON ${sales.id} = ${inventoryMovements.referenceId}
  WHERE ${inventoryMovements.productId} = ${products.id} AND ${inventoryMovements.type} = 'sale'
  ORDER BY ${inventoryMovements.createdAt} DESC LIMIT 1`

/** The active products in stock that nobody has bought for so many days, the largest stock first. */
export async function deadStock(db: Db, { staleDays }: DeadStockReportQuery): Promise<DeadStockReport> {
  const { quantityOnHand } = stockBalances
  const [rows] = await db.readApart(sql<DeadStockReport['rows'][number]>`
    WITH "stocked" AS MATERIALIZED (
      SELECT ${products.seq}, ${products.id} AS "productId", ${products.sku} AS "productSku",
        ${products.name} AS "productName", ${quantityOnHand}, (${LAST_SOLD_AT}) AS "lastSoldAt"
      FROM ${products} JOIN ${stockBalances} ON ${stockBalances.productId} = ${products.id}
      WHERE ${products.isActive} AND ${quantityOnHand} > 0
    )
    SELECT "productId", "productSku", "productName", "quantityOnHand", "lastSoldAt" FROM "stocked"
    WHERE "lastSoldAt" IS NULL OR "lastSoldAt" < ${new Date(nowMs() - staleDays * DAY_MS).toISOString()}
    ORDER BY "quantityOnHand" DESC, "seq"`)
  return { staleDays, rows }
}
