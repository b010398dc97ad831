import type { Unsettled } from '#contract/restaurant.ts'
import type { Tx } from '#main/runtime/index.ts'
import { findInvoicedSale } from '#main/sales/index.ts'
import { type DeliveredOrder, orderIn } from '../delivery/delivered-orders.ts'
import { findChange } from './find-change.ts'
import { replaceChange } from './replace-change.ts'

/**
 * Call it before an order that was paid online gets its sale. If it was served and then cancelled, somebody must look
 * whether the customer gets the money back, as after any invoice.
 */
export function noteReturnDue(tx: Tx, row: DeliveredOrder): void {
  const { orderId, kitchenOrderId } = row
  const { status, totalCents } = orderIn(row)
  if (status !== 'cancelled' || findChange(tx, orderId)?.unsettledJson || findInvoicedSale(tx, orderId))
    return
  const unsettled: Unsettled = { items: [], cancelledCents: totalCents }
  replaceChange(tx, { orderId, kitchenOrderId, unsettledJson: JSON.stringify(unsettled) })
}
