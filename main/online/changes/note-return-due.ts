import { eq } from 'drizzle-orm'
import type { Unsettled } from '#contract/restaurant.ts'
import { insertRow, type Tx } from '#main/runtime/index.ts'
import { findInvoicedSale } from '#main/sales/index.ts'
import { type DeliveredOrder, orderIn } from '../delivery/delivered-orders.ts'
import { onlineOrderChanges } from '../tables.ts'
import { findChange } from './find-change.ts'

/**
 * Call it before an order that was paid online gets its sale. If it was served and then cancelled, somebody must look
 * whether the customer gets the money back, as after any invoice.
 */
export function noteReturnDue(tx: Tx, row: DeliveredOrder): void {
  const { orderId, kitchenOrderId } = row
  const { status, totalCents } = orderIn(row)
  const earlier = findChange(tx, orderId)
  if (status !== 'cancelled' || earlier?.unsettledJson || findInvoicedSale(tx, orderId)) return
  const unsettled: Unsettled = { items: [], cancelledCents: totalCents }
  if (earlier) tx.delete(onlineOrderChanges).where(eq(onlineOrderChanges.orderId, orderId)).run()
  insertRow(tx, onlineOrderChanges, {
    orderId,
    kitchenOrderId,
    toMakeJson: earlier?.toMakeJson ?? '[]',
    backSince: earlier?.backSince,
    unsettledJson: JSON.stringify(unsettled),
  })
}
