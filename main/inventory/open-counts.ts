import { and, eq, gt, inArray, isNotNull, notInArray, sql } from 'drizzle-orm'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { nowMs, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { stocktakeLines, stocktakeSessions } from './tables.ts'

const shiftOpenCounts = prepared((tx: Tx, productId: Slot<string>, delta: Slot<number>) => {
  const open = tx
    .select({ id: stocktakeSessions.id })
    .from(stocktakeSessions)
    .where(eq(stocktakeSessions.status, 'open'))
  return tx
    .update(stocktakeLines)
    .set({ balanceWhenCounted: sql`${stocktakeLines.balanceWhenCounted} + ${delta}` })
    .where(
      and(
        eq(stocktakeLines.productId, productId),
        inArray(stocktakeLines.stocktakeId, open),
        isNotNull(stocktakeLines.balanceWhenCounted),
      ),
    )
})

/**
 * Shifts `balanceWhenCounted` in open stocktakes by a correction, which changes the books and not the shelf.
 * Otherwise completing them would correct the same difference a second time.
 */
export function correctOpenCounts(tx: Tx, productId: string, quantityDelta: number): void {
  shiftOpenCounts.run(tx, productId, quantityDelta)
}

const selectTraded = prepared((db, productId: Slot<string>, since: Slot<string>) =>
  db
    .select({ quantity: sql<number>`ifnull(sum(${inventoryMovements.quantityDelta}), 0)` })
    .from(inventoryMovements)
    .where(
      and(
        eq(inventoryMovements.productId, productId),
        gt(inventoryMovements.createdAt, since),
        notInArray(inventoryMovements.type, ['adjustment', 'stocktake']),
      ),
    ),
)

/** What the shelf has gained or lost in so many milliseconds. Corrections change only the books. */
export const tradedInLast = (db: Reader, productId: string, ms: number): number =>
  selectTraded.get(db, productId, new Date(nowMs() - ms).toISOString())?.quantity ?? 0
