/*
 * Turns one delivered event into local state: kitchen order, inbox row, change notes and receipt,
 * all in a single transaction. The order is first merged with what is known of it, then a ticket
 * that no longer fits is ended, and only after that are the stored rows read and rewritten. If a
 * step throws, the receipt and the reading position are rolled back too, so the event doesn't
 * count as stored.
 */
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { type Db, findRow, insertRow, isoNow, updateRow } from '#main/runtime/index.ts'
import { findSaleOfOrder } from '#main/sales/index.ts'
import { noteChange } from '../changes/note-change.ts'
import type { Arrival } from '../order/arrival.ts'
import { changedAt } from '../order/platform-time.ts'
import { onlineOrderInbox } from '../tables.ts'
import {
  allDelivered,
  type DeliveredOrder,
  factsOf,
  latestState,
  saidOf,
  updateDelivered,
} from './delivered-orders.ts'
import type { DeliveryEvent } from './delivery-event.ts'
import { type DeliveryScope, isBeforeStart } from './delivery-scope.ts'
import { findKitchenOrder, writeKitchenOrder } from './kitchen-order.ts'
import { receivedState } from './known-methods.ts'
import { endOutdatedTicket } from './outdated-ticket.ts'
import { isPolledBefore, type PolledBefore } from './polled-before.ts'
import { writeReceipt } from './receipts.ts'

/** Stores an order with its kitchen order and the event's receipt; true when the order is new. */
export function storeOrder(
  db: Db,
  scope: DeliveryScope,
  event: DeliveryEvent,
  polled: PolledBefore,
  arrival: Arrival,
): boolean {
  const { processing } = event
  const { orderId } = event.order
  return db.transaction(tx => {
    const order = latestState(tx, scope, event.order, polled.known?.order)
    // Has to run before the inbox row is rewritten, since it compares the new order with the
    // stored ones.
    endOutdatedTicket(tx, order)
    // An order without a time of change counts as news, as isPolledBefore is false for null.
    if (!isPolledBefore(event.order, polled)) noteChange(tx, order, polled.known)
    const known = allDelivered(tx, orderId)
    const row = known.find(({ namespace }) => namespace === scope.namespace)
    const kitchenOrder = findKitchenOrder(tx, orderId, [
      ...known.map(each => each.kitchenOrderId),
      polled.known?.kitchenOrderId,
    ])
    // A sale found by the order itself goes before the one noted in this connection's row, and
    // that before the kitchen order's.
    const saleId = findSaleOfOrder(tx, orderId)?.id ?? row?.saleId ?? kitchenOrder?.saleId ?? null
    const kitchenOrderId = writeKitchenOrder(tx, order, kitchenOrder, saleId, arrival)
    const facts = { ...factsOf(tx, order, kitchenOrderId), saleId }
    // `known` was read before the writes below, so it still has the earlier payment status: a paid
    // event that comes twice notes the cash once.
    if (isPaidInCash(order) && !known.some(each => each.paymentStatus === 'paid'))
      kitchenOrderAdapter.noteCashPayment(tx, kitchenOrderId, changedAt(order))
    const { servedAt, completedAt } = findRow(tx, restaurantOrders, kitchenOrderId) ?? {}
    const handedOverAt =
      servedAt ?? // a cancellation has a time of its own
      completedAt ??
      (order.status === 'completed' ? changedAt(order) : null)
    // Without `processing` in the event, the device and claim token of the earlier row stay. Once
    // another device processes the order, the token is dropped.
    const delivered = {
      ...facts,
      eventSeq: event.seq,
      kitchenOrderId,
      processingDeviceId: processing?.deviceId ?? row?.processingDeviceId ?? null,
      claimToken: isOthers(event) ? null : (processing?.claimToken ?? row?.claimToken ?? null),
      ...stateOf(event, saleId, receivedState(order, known)),
      handedOverBefore: handedOverAt !== null && isBeforeStart(tx, scope, handedOverAt),
      updatedAt: isoNow(),
    }
    if (row) updateRow(tx, onlineOrderInbox, row.id, delivered)
    else {
      const { namespace, tenantId, branchId, deviceId } = scope
      const connection = { namespace, tenantId, branchId, deviceId }
      insertRow(tx, onlineOrderInbox, { ...delivered, ...connection, ...saidOf(known), orderId })
    }
    // a device that was registered anew has the order under its earlier connection too
    if (known.some(each => each !== row)) updateDelivered(tx, orderId, facts)
    writeReceipt(tx, scope, event)
    // New means new to this connection: an order known only under an earlier one gives true as
    // well.
    return !row
  })
}

export const isPaidInCash = ({ paymentStatus, paymentMethod }: DeliveryEvent['order']): boolean =>
  paymentStatus === 'paid' && paymentMethod === 'cash'

/** Another device processes the order, even if this one did. */
const isOthers = ({ processing }: DeliveryEvent): boolean => Boolean(processing && processing.owned !== true)

type Standing = Pick<DeliveredOrder, 'state' | 'error'>

/**
 * The first match wins: an order with a sale is LINKED even if the event asks for review, and
 * REVIEW goes before OBSERVER.
 */
function stateOf(event: DeliveryEvent, saleId: string | null, otherwise: Standing): Standing {
  if (saleId !== null) return { state: 'LINKED', error: null }
  if (event.needsReview) return { state: 'REVIEW', error: null }
  return isOthers(event) ? { state: 'OBSERVER', error: null } : otherwise
}
