import { changeStock, consumeAnyBatchesTx, createBatch, type NewMovement } from '#main/catalog/index.ts'
import type { Tx } from '#main/runtime/index.ts'
import { correctOpenCounts } from './open-counts.ts'

/** Follows a count: units that were found get a batch of their own, and lost ones leave whichever held them. */
export function correctStock(tx: Tx, movement: NewMovement) {
  const { productId, quantityDelta } = movement
  correctOpenCounts(tx, productId, quantityDelta)
  return changeStock(tx, movement, () => {
    if (quantityDelta > 0) createBatch(tx, { productId, quantityOnHand: quantityDelta, unitCostCents: 0 })
    else consumeAnyBatchesTx(tx, productId, -quantityDelta)
  })
}
