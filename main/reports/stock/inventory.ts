import { count, eq, ne, or, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { InventoryReport } from '#contract/stock-reports.ts'
import { productCostStates, stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { IS_LOW } from './stock-alerts.ts'

/** Disabled products count while the shop still has some of them, or owes some. */
export async function inventory(db: Db): Promise<InventoryReport> {
  const { quantityOnHand } = stockBalances
  const { quantity, valueCents } = productCostStates
  const [[summary]] = await db.readApart(
    db
      .select({
        itemCount: count(),
        totalUnits: sql<number>`ifnull(sum(${quantityOnHand}), 0)`,
        // unlike sum(), total() has no largest result: one mistyped price must not take away the whole summary
        valuationCents: sql<number>`total(${valueCents})`,
        missingCostItems: sql<number>`count(*) FILTER (WHERE ${quantityOnHand} <> 0 AND ${quantity} IS NOT ${quantityOnHand})`,
        lowStockCount: sql<number>`count(*) FILTER (WHERE ${IS_LOW})`,
        outOfStockCount: sql<number>`count(*) FILTER (WHERE ${quantityOnHand} <= 0)`,
      })
      .from(products)
      .leftJoin(stockBalances, eq(stockBalances.productId, products.id))
      .leftJoin(productCostStates, eq(productCostStates.productId, products.id))
      .where(or(eq(products.isActive, true), ne(quantityOnHand, 0))),
  )
  const { valuationCents, ...figures } = mustExist(summary)
  return { ...figures, totalValuation: figures.missingCostItems > 0 ? null : fromCents(valuationCents) }
}
