import { and, eq, inArray, isNotNull, sql } from 'drizzle-orm'
import { prepared, type Slot, type Tx } from '#main/runtime/index.ts'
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
