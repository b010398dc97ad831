import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, type Reader, type Tx } from '#main/runtime/index.ts'
import { stepsToFollow } from '../changes/note-change.ts'
import type { Arrival } from '../order/arrival.ts'
import { kitchenOrderIdOf } from '../order/kitchen-order-id.ts'
import { kitchenOrderType, kitchenText } from '../order/kitchen-text.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { changedAt } from '../order/platform-time.ts'

type KitchenOrder = typeof restaurantOrders.$inferSelect

/** The kitchen order that an online order has already, under its own id or one that it was given earlier. */
export function findKitchenOrder(
  db: Reader,
  orderId: string,
  givenIds: readonly (string | undefined)[],
): KitchenOrder | undefined {
  for (const id of [...givenIds, kitchenOrderIdOf(orderId)]) {
    const found = id === undefined ? undefined : findRow(db, restaurantOrders, id)
    if (found) return found
  }
  return undefined
}

/**
 * Brings the kitchen order up to date, and never back. One that is missing is made: the kitchen cooks what is still open,
 * and what has ended can still be collected.
 */
export function writeKitchenOrder(
  tx: Tx,
  order: NormalizedOnlineOrder,
  known: KitchenOrder | undefined,
  saleId: string | null,
  arrival: Arrival,
): string {
  const text = kitchenText(order)
  const id = known?.id ?? kitchenOrderIdOf(order.orderId)
  if (known) kitchenOrderAdapter.describe(tx, id, text)
  else kitchenOrderAdapter.createOrder(tx, { id, orderType: kitchenOrderType(order), ...text, ...arrival })
  const status = stepsToFollow(tx, order, known?.status ?? 'pending').at(-1)
  if (status) kitchenOrderAdapter.jumpTo(tx, id, status, changedAt(order))
  if (saleId !== null && saleId !== known?.saleId) kitchenOrderAdapter.linkSale(tx, id, saleId)
  return id
}
