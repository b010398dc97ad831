import type { OnlineOrderMapping } from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import type { Db, Tx } from '#main/runtime/index.ts'
import { noteChange, stepsToFollow } from '../changes/note-change.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { factsOf, updateDelivered } from '../delivery/delivered-orders.ts'
import { endOutdatedTicket } from '../delivery/outdated-ticket.ts'
import { kitchenOrderIdOf } from '../order/kitchen-order-id.ts'
import { kitchenLabel, kitchenNotes } from '../order/kitchen-text.ts'
import { toOnlineStatus } from '../order/order-status.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { isUnchanged, orderOf, toMapping } from './order-record.ts'
import { keepPolled } from './polled-orders.ts'

type Applied = 'created' | 'updated' | 'none'

/** Brings one order to the kitchen and notes it, however often the platform delivers it. */
export function applyRemote(db: Db, store: OnlineOrdersStore, order: NormalizedOnlineOrder): Applied {
  const { orderId } = order
  const known = store.findMapping(orderId)
  if (order.unconfirmed || (known && isUnchanged(known, order))) return 'none'
  const kitchenOrderId = known?.kitchenOrderId ?? kitchenOrderIdOf(orderId)
  const posStatus = db.transaction(tx => {
    endOutdatedTicket(tx, order)
    noteChange(tx, order, known && { order: orderOf(known), kitchenOrderId })
    updateDelivered(tx, orderId, factsOf(order)) // it can have come by durable delivery before
    const status = bringToKitchen(tx, kitchenOrderId, order, known)
    if (status) keepPolled(tx, order, kitchenOrderId, known?.saleId)
    return status
  })
  if (!posStatus) return 'none'

  store.upsertMapping(toMapping(order, { kitchenOrderId, posStatus }, known))
  // the kitchen had it already, and may have moved it while there was no record to tell the platform by
  const status = toOnlineStatus(posStatus)
  if (!known && status !== order.status) store.queuePush(orderId, status)
  return known ? 'updated' : 'created'
}

/** Returns the status that the kitchen order has then; undefined if the order needs none. */
function bringToKitchen(
  tx: Tx,
  id: string,
  order: NormalizedOnlineOrder,
  known: OnlineOrderMapping | undefined,
): RestaurantOrderStatus | undefined {
  let status = kitchen.getStatus(tx, id)
  if (!status) {
    // the database is that of another business, or was restored from before the order
    if (known) return known.posStatus
    if (isOver(order)) return undefined
    createKitchenOrder(tx, id, order)
    status = 'pending'
  } else kitchen.describe(tx, id, textOf(order))
  const steps = stepsToFollow(tx, order, status)
  for (const step of steps) kitchen.setStatus(tx, id, step)
  return steps.at(-1) ?? status
}

/** A completed order that was paid still needs its sale. */
const isOver = ({ status, paymentStatus }: NormalizedOnlineOrder): boolean =>
  status === 'cancelled' || (status === 'completed' && paymentStatus !== 'paid')

function createKitchenOrder(tx: Tx, id: string, order: NormalizedOnlineOrder): void {
  const orderType = order.kind === 'dine-in' ? 'dine-in' : 'takeaway'
  kitchen.createOrder(tx, { id, orderType, ...textOf(order) })
  const { orderId: onlineOrderId, orderNumber: number } = order
  kitchen.audit(tx, 'online-order.receive', id, { onlineOrderId, number })
}

const textOf = (order: NormalizedOnlineOrder) => ({ label: kitchenLabel(order), notes: kitchenNotes(order) })
