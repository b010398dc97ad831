/*
 * Lists products through the same `IS_LOW` condition that the inventory summary and the dashboard
 * count with.
 */
import { and, eq } from 'drizzle-orm'
import type { LowStockReport } from '#contract/stock-reports.ts'
import { stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { reportedProduct } from './reported-product.ts'
import { IS_LOW } from './stock-alerts.ts'

/** The active products that run low, the scarcest first. */
export async function lowStock(db: Db): Promise<LowStockReport> {
  const { productId, quantityOnHand } = stockBalances
  // This list leaves out disabled products, while the inventory summary counts those with stock
  // left, so its low count can be higher than the number of rows here.
  const [rows] = await db.readApart(
    db
      .select({ ...reportedProduct, quantityOnHand, minStock: products.minStock })
      .from(products)
      .innerJoin(stockBalances, eq(productId, products.id))
      .where(and(eq(products.isActive, true), IS_LOW))
      .orderBy(quantityOnHand, products.seq),
  )
  return { rows }
}
