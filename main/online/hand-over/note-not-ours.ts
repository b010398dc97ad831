import { eq } from 'drizzle-orm'
import { insertRow, type Tx, updateRow } from '#main/runtime/index.ts'
import type { HandOver } from '#main/sales/index.ts'
import { findChange } from '../changes/find-change.ts'
import type { DeliveredOrder } from '../delivery/delivered-orders.ts'
import { onlineOrderChanges, onlineOrderHandOvers } from '../tables.ts'

/**
 * The platform doesn't give out an order that was handed over for cash, so nothing is sold here. If another device has it,
 * somebody must settle the cash. If this one has, it was sold before the shop was restored from a backup.
 */
export function noteNotOurs(
  tx: Tx,
  { id, orderId, kitchenOrderId, amountCents }: HandOver,
  { processingDeviceId, deviceId }: DeliveredOrder,
): void {
  const isOwn = processingDeviceId === deviceId
  updateRow(tx, onlineOrderHandOvers, id, { status: isOwn ? 'ended' : 'other device' })
  if (isOwn) return
  const { toMakeJson = '[]', backSince } = findChange(tx, orderId) ?? {}
  tx.delete(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)).run()
  insertRow(tx, onlineOrderChanges, {
    orderId,
    kitchenOrderId,
    toMakeJson,
    backSince,
    unsettledJson: JSON.stringify({ items: [], cashOfOtherDeviceCents: amountCents }),
  })
}
