/*
 * Adds the stored order's number to a sync failure; without a stored order or a number, the
 * failure is returned as it came.
 */
import type { SyncFailure } from '#contract/online.ts'
import type { Reader } from '#main/runtime/index.ts'
import { allDelivered, orderIn } from '../delivery/delivered-orders.ts'

/** No screen shows the id of an order. */
export function nameFailure(db: Reader, failure: SyncFailure): SyncFailure {
  const [order] = allDelivered(db, failure.orderId)
  const orderNumber = order && orderIn(order).orderNumber
  return orderNumber ? { ...failure, orderNumber } : failure
}
