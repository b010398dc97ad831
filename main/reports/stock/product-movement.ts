/*
 * Reports one page of the stock movements in a period, together with how many there are in all.
 */
import { between, count } from 'drizzle-orm'
import type { ProductMovementReport, ProductMovementReportQuery } from '#contract/stock-reports.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { selectMovementPage } from '#main/inventory/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

export async function productMovement(
  db: Db,
  query: ProductMovementReportQuery,
): Promise<ProductMovementReport> {
  const { from, to } = parseRange(query)
  // The count and the page share this condition, so the total always speaks of the same movements
  // as the rows.
  const isWanted = between(inventoryMovements.createdAt, from, to)
  const [[counted], movements] = await db.readApart(
    db.select({ total: count() }).from(inventoryMovements).where(isWanted),
    selectMovementPage(db, isWanted, query),
  )
  // Picks the fields by name, so that other columns of the movement page don't reach the report.
  return {
    ...query,
    total: counted?.total ?? 0,
    rows: movements.map(({ id, productSku, productName, type, quantityDelta, actorName, createdAt }) => ({
      id,
      productSku,
      productName,
      type,
      quantityDelta,
      actorName,
      createdAt,
    })),
  }
}
