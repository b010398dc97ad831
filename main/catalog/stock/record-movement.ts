import { enqueueSyncEvent, insertRow, isoNow, newId, type Tx } from '#main/runtime/index.ts'
import type { BatchCondition } from './batch.ts'
import { syncInventoryCostsTx } from './cost-walk.ts'
import { type MovementType, STOCK_OPS } from './movement-types.ts'
import { inventoryMovements } from './tables.ts'

export interface NewMovement {
  readonly productId: string
  readonly type: MovementType
  /** Positive into the stock, negative out of it. */
  readonly quantityDelta: number
  /** Only where units arrive at a known cost; the others take the average. */
  readonly unitCostCents?: number | null
  readonly purchaseLineId?: string | null
  readonly batchId?: string | null
  readonly referenceType?: string | null
  readonly referenceId?: string | null
  readonly actorUserId: string | null
  readonly notes?: string | null
  readonly condition?: BatchCondition | null
  readonly expiresAt?: string | null
}

export interface RecordedMovement extends NewMovement {
  readonly id: string
  readonly createdAt: string
}

/**
 * Writes a stock movement, its value and its outbox event. The balance and the batches must already hold the
 * change, and the transaction's next stock change must wait until this returns.
 */
export function recordMovement(tx: Tx, movement: NewMovement, quantityOnHand: number): RecordedMovement {
  const recorded = writeMovement(tx, movement)
  enqueueSyncEvent(tx, {
    entityType: 'stock',
    entityId: recorded.id,
    operation: STOCK_OPS[recorded.type],
    payload: buildStockPayload(recorded, quantityOnHand),
  })
  return recorded
}

/** Writes the movement and its value, but no outbox event. */
export function writeMovement(tx: Tx, movement: NewMovement): RecordedMovement {
  const recorded = { ...movement, id: newId(), createdAt: isoNow() }
  insertRow(tx, inventoryMovements, recorded)
  syncInventoryCostsTx(tx, recorded.id)
  return recorded
}

/** The payload of a stock movement's outbox event. */
const buildStockPayload = (movement: RecordedMovement, quantityOnHand: number) => ({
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
