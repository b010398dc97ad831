import { and, eq, sql } from 'drizzle-orm'
import { roundRatio } from '#common/round-ratio.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import type { PurchaseRecord } from '../purchases/purchase-record.ts'

const selectMoved = prepared((db, purchaseId: Slot<string>) => {
  const { productId, valueCents, quantityDelta, referenceId, referenceType } = inventoryMovements
  return db
    .select({
      productId,
      valueCents: sql<number | null>`iif(count(${valueCents}) = count(*), sum(${valueCents}), NULL)`,
      quantity: sql<number>`sum(abs(${quantityDelta}))`,
    })
    .from(inventoryMovements)
    .where(and(eq(referenceId, purchaseId), eq(referenceType, 'Purchase')))
    .groupBy(productId)
})

/**
 * For each line, what its stock movements changed in the value of the stock; null where one of them has no value.
 * The lines of one product share its movements by quantity, and their shares add up exactly.
 */
export function bookValuesOf(db: Reader, { id, lines }: PurchaseRecord): (number | null)[] {
  const movements = new Map(selectMoved.all(db, id).map(moved => [moved.productId, moved]))
  const counted = new Map<string, number>()
  return lines.map(({ productId, quantity }) => {
    const before = counted.get(productId) ?? 0
    counted.set(productId, before + quantity)
    const { valueCents = null, quantity: moved = 0 } = movements.get(productId) ?? {}
    if (valueCents === null || moved === 0) return null
    return roundRatio(valueCents, before + quantity, moved) - roundRatio(valueCents, before, moved)
  })
}
