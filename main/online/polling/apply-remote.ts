import type { OnlineOrderMapping } from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import type { Db, Tx } from '#main/runtime/index.ts'
import { noteChange, stepsToFollow } from '../changes/note-change.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { allDelivered, factsOf, updateDelivered } from '../delivery/delivered-orders.ts'
import { endOutdatedTicket } from '../delivery/outdated-ticket.ts'
import { isPaidInCash } from '../delivery/store-order.ts'
import { type Arrival, arrivalOf } from '../order/arrival.ts'
import { kitchenOrderIdOf } from '../order/kitchen-order-id.ts'
import { kitchenText } from '../order/kitchen-text.ts'
import { toOnlineStatus } from '../order/order-status.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { changedAt } from '../order/platform-time.ts'
import { createKitchenOrder, remakeOrder } from './kitchen-order.ts'
import { isUnchanged, orderOf, toMapping } from './order-record.ts'
import { keepPolled } from './polled-orders.ts'

type Applied = 'created' | 'updated' | 'none'

/** Brings one order to the kitchen and notes it, however often the platform delivers it. */
export function applyRemote(db: Db, store: OnlineOrdersStore, order: NormalizedOnlineOrder): Applied {
  const { orderId } = order
  const known = store.findMapping(orderId)
  if (order.unconfirmed || (known && isUnchanged(known, order))) return 'none'
  const kitchenOrderId = known?.kitchenOrderId ?? kitchenOrderIdOf(orderId)
  const arrival = arrivalOf(db, store, order)
  const reached = db.transaction(tx => {
    const wasPaid = [known, ...allDelivered(tx, orderId)].some(each => each?.paymentStatus === 'paid')
    if (known && known.posStatus !== 'cancelled' && !isOver(order)) remakeOrder(tx, known)
    endOutdatedTicket(tx, order)
    noteChange(tx, order, known && { order: orderOf(known), kitchenOrderId })
    const status = bringToKitchen(tx, kitchenOrderId, order, known, arrival)
    updateDelivered(tx, orderId, factsOf(tx, order, kitchenOrderId)) // it can have come by durable delivery before
    if (!status) return undefined
    if (isPaidInCash(order) && !wasPaid) kitchen.noteCashPayment(tx, kitchenOrderId, changedAt(order))
    keepPolled(tx, order, kitchenOrderId, known?.saleId)
    return status
  })
  const posStatus = reached ?? known?.posStatus
  if (!posStatus) return 'none'

  store.upsertMapping(toMapping(order, { ...arrival, kitchenOrderId, posStatus }, known))
  // the kitchen had it already, and may have moved it while there was no record to tell the platform by
  const status = toOnlineStatus(posStatus)
  if (!known && status !== order.status && !kitchen.isPutAway(db, kitchenOrderId))
    store.queuePush(orderId, status)
  return known ? 'updated' : 'created'
}

/** Returns the status that the kitchen order has then; undefined if the order needs none. */
function bringToKitchen(
  tx: Tx,
  id: string,
  order: NormalizedOnlineOrder,
  known: OnlineOrderMapping | undefined,
  arrival: Arrival,
): RestaurantOrderStatus | undefined {
  let status = kitchen.getStatus(tx, id)
  if (!status) {
    // one that is known had ended when the database was restored
    if (known || isOver(order)) return undefined
    createKitchenOrder(tx, id, order, arrival)
    status = 'pending'
  } else kitchen.describe(tx, id, kitchenText(order))
  const steps = stepsToFollow(tx, order, status)
  for (const step of steps) kitchen.setStatus(tx, id, step, changedAt(order))
  return steps.at(-1) ?? status
}

/** A completed order that was paid still needs its sale. */
const isOver = ({ status, paymentStatus }: NormalizedOnlineOrder): boolean =>
  status === 'cancelled' || (status === 'completed' && paymentStatus !== 'paid')
