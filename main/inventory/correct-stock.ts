import { changeStock, consumeAnyBatchesTx, createBatch, type NewMovement } from '#main/catalog/index.ts'
import type { Tx } from '#main/runtime/index.ts'

/** Follows a count: units that were found get a batch of their own, and lost ones leave whichever held them. */
export const correctStock = (tx: Tx, movement: NewMovement) =>
  changeStock(tx, movement, () => {
    const { productId, quantityDelta } = movement
    if (quantityDelta > 0) createBatch(tx, { productId, quantityOnHand: quantityDelta, unitCostCents: 0 })
    else consumeAnyBatchesTx(tx, productId, -quantityDelta)
  })
