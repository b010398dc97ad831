/*
 * After a restore, walks the mapping records in slices of 50 and moves each open kitchen order
 * from before the restore to the status its record holds, then ends the doubt about it.
 */
import { kitchenOrderAdapter as kitchen, OPEN_STATUSES } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, inSlices } from '#main/runtime/index.ts'
import { restoredAt } from '#main/settings/index.ts'
import { pathBetween } from '../order/order-status.ts'
import type { PollingParts } from './polling-parts.ts'

/** A restore leaves the records as they are, so they still know how far the kitchen was with the orders of the backup. */
export async function trustRecords({ db, store }: PollingParts, signal?: AbortSignal): Promise<void> {
  const restored = restoredAt(db)
  if (restored === undefined) return
  for await (const records of inSlices(store.listMappings(), 50))
    for (const { kitchenOrderId: id, posStatus, receivedAt, updatedAt } of records) {
      signal?.throwIfAborted()
      // A record received since the restore describes an order the backup can't contain.
      if (receivedAt >= restored) continue
      const order = findRow(db, restaurantOrders, id)
      if (!order?.placedBefore || !OPEN_STATUSES.includes(order.status)) continue
      const steps = pathBetween(order.status, posStatus)
      // Without steps there is nothing to move, but an order marked 'restore' still goes on to
      // have its doubt ended.
      if (steps.length === 0 && order.placedBefore !== 'restore') continue
      // One transaction for the steps and the end of the doubt, so an order is never left halfway.
      db.transaction(tx => {
        for (const step of steps) kitchen.setStatus(tx, id, step, updatedAt)
        kitchen.endDoubt(tx, id)
      })
    }
}
