import { changeStock, consumeAnyBatchesTx, createBatch, type NewMovement } from '#main/catalog/index.ts'
import type { Tx } from '#main/runtime/index.ts'
import { correctOpenCounts } from './open-counts.ts'

/** Applies a count difference: a surplus gets its own batch, a shortage is taken from batches of any condition. */
export function correctStock(tx: Tx, movement: NewMovement) {
  const { productId, quantityDelta } = movement
  correctOpenCounts(tx, productId, quantityDelta)
  return changeStock(tx, movement, () => {
    if (quantityDelta > 0) createBatch(tx, { productId, quantityOnHand: quantityDelta, unitCostCents: 0 })
    else consumeAnyBatchesTx(tx, productId, -quantityDelta)
  })
}
