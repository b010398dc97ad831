/*
 * Turns an arrival into one stock movement and the batch that goes with it. The movement is
 * described first, and the batch is made in a callback that `changeStock` is given.
 */
import {
  type BatchDates,
  batchShareTx,
  changeStock,
  createBatch,
  type NewMovement,
  type RecordedMovement,
} from '#main/catalog/index.ts'
import { newId, type Tx } from '#main/runtime/index.ts'

export interface Arrival extends Partial<BatchDates> {
  readonly productId: string
  readonly quantity: number
  readonly unitCostCents: number
}

/** The movement's type and source document; without a document, it refers to the new batch. */
type Origin = Pick<
  NewMovement,
  'type' | 'actorUserId' | 'notes' | 'referenceType' | 'referenceId' | 'purchaseLineId'
>

/** Receives goods of known cost into a new batch. */
export function receiveGoods(tx: Tx, arrival: Arrival, origin: Origin): RecordedMovement {
  const { productId, quantity, unitCostCents, batchNumber } = arrival
  // The id is made up front because the movement names the batch as well as the batch itself.
  const batchId = newId()
  const expiresAt = arrival.expiresAt?.toISOString()
  // `origin` is spread after the default reference, so a purchase replaces it, but before the
  // quantity and cost, which it can't change.
  return changeStock(
    tx,
    {
      referenceType: 'ProductBatch',
      referenceId: batchId,
      ...origin,
      productId,
      quantityDelta: quantity,
      unitCostCents,
      condition: 'good',
      expiresAt,
      batchId,
    },
    () =>
      createBatch(tx, {
        id: batchId,
        productId,
        quantityOnHand: batchShareTx(tx, productId, quantity),
        unitCostCents,
        expiresAt,
        producedAt: arrival.producedAt?.toISOString(),
        batchNumber,
      }),
  )
}
