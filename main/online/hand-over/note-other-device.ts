import { eq } from 'drizzle-orm'
import { insertRow, type Tx, updateRow } from '#main/runtime/index.ts'
import type { HandOver } from '#main/sales/index.ts'
import { findChange } from '../changes/find-change.ts'
import { onlineOrderChanges, onlineOrderHandOvers } from '../tables.ts'

/** Another device turns out to have the order, so nothing is sold here: somebody must settle the cash. */
export function noteOtherDevice(tx: Tx, { id, orderId, kitchenOrderId, amountCents }: HandOver): void {
  updateRow(tx, onlineOrderHandOvers, id, { status: 'other device' })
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
