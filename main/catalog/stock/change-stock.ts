import type { Tx } from '#main/runtime/index.ts'
import { changeBalance } from './balance.ts'
import { trimBatchesTx } from './batches.ts'
import { type NewMovement, type RecordedMovement, recordMovement } from './record-movement.ts'

/**
 * The only way to change stock: first the balance, then the batches, then the movement, whose value and outbox
 * event depend on both. Several changes in one transaction must run one after the other, never nested.
 */
export function changeStock(tx: Tx, movement: NewMovement, changeBatches: () => void): RecordedMovement {
  const quantityOnHand = changeBalance(tx, movement.productId, movement.quantityDelta)
  changeBatches()
  if (movement.quantityDelta < 0) trimBatchesTx(tx, movement.productId, quantityOnHand)
  return recordMovement(tx, movement, quantityOnHand)
}
