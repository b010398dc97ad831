import { gt, inArray } from 'drizzle-orm'
import type { MovedStock, MovedStockQuery } from '#contract/inventory.ts'
import { inventoryMovements, stockBalances } from '#main/catalog/stock/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import { journalLength } from './movement-summaries.ts'

/** The stock of what has moved since an earlier answer; a first request only learns where to go on from. */
export function movedStock(db: Reader, { since }: MovedStockQuery): MovedStock {
  const last = journalLength(db)
  if (since === undefined || since === last) return { last, products: [] }
  const { productId, quantityOnHand } = stockBalances
  const moved = db
    .select({ productId: inventoryMovements.productId })
    .from(inventoryMovements)
    .where(gt(inventoryMovements.seq, since))
  return {
    last,
    products: db
      .select({ productId, quantityOnHand })
      .from(stockBalances)
      .where(inArray(productId, moved))
      .all(),
  }
}
