import type { Unsettled } from '#contract/restaurant.ts'
import { type Tx, updateRow } from '#main/runtime/index.ts'
import type { HandOver } from '#main/sales/index.ts'
import { replaceChange } from '../changes/replace-change.ts'
import type { DeliveredOrder } from '../delivery/delivered-orders.ts'
import { onlineOrderHandOvers } from '../tables.ts'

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
  const unsettled: Unsettled = { items: [], cashOfOtherDeviceCents: amountCents }
  replaceChange(tx, { orderId, kitchenOrderId, unsettledJson: JSON.stringify(unsettled) })
}
