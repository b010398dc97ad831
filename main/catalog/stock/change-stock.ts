import type { Tx } from '#main/runtime/index.ts'
import { changeBalance } from './balance.ts'
import { trimBatchesTx } from './batches.ts'
import { type NewMovement, type RecordedMovement, recordMovement } from './record-movement.ts'

/**
 * The one way in which stock changes: first the balance, then the batches, then the movement, whose value and
 * event are made from what these hold. Of several changes in one transaction, each ends before the next begins.
 */
export function changeStock(tx: Tx, movement: NewMovement, changeBatches: () => void): RecordedMovement {
  const quantityOnHand = changeBalance(tx, movement.productId, movement.quantityDelta)
  changeBatches()
  if (movement.quantityDelta < 0) trimBatchesTx(tx, movement.productId)
  return recordMovement(tx, movement, quantityOnHand)
}
