import type { RecordedMovement } from './record-movement.ts'

/** The payload of a stock movement's outbox event. */
export const buildStockPayload = (movement: RecordedMovement, quantityOnHand: number) => ({
  id: movement.id,
  productId: movement.productId,
  type: movement.type,
  quantityDelta: movement.quantityDelta,
  quantityOnHand,
  referenceType: movement.referenceType ?? null,
  referenceId: movement.referenceId ?? null,
  actorUserId: movement.actorUserId,
  notes: movement.notes ?? null,
  createdAt: movement.createdAt,
})
