import { shifts } from '#main/cashdesk/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, insertRow, isoNow, mustExist, type Tx } from '#main/runtime/index.ts'
import { findHandOver, findInvoicedSale, findSaleOfOrder } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type DeliveredOrder, findOfKitchenOrder, orderIn } from '../delivery/delivered-orders.ts'
import { currentScope } from '../delivery/delivery-scope.ts'
import { onlineOrderHandOvers } from '../tables.ts'

/**
 * Staff hand an order over, in the caller's transaction. If it is unpaid takeaway, they have taken its cash: that is kept
 * as a fact, since the network may be away and the platform tell something else later. `heldIds` are the tickets that
 * registers have open, where the customer may pay by card.
 */
export function noteHandOver(
  tx: Tx,
  kitchenOrderId: string,
  userId: string | null,
  heldIds: readonly string[],
): void {
  const scope = currentScope(tx)
  const delivered = scope && findOfKitchenOrder(tx, scope, kitchenOrderId)
  if (!delivered || !isToCollect(delivered)) return
  const { orderId, payloadJson } = delivered
  if (findHandOver(tx, orderId) || findInvoicedSale(tx, orderId)) return
  const { status, orderType, cashShiftId, completedAt } = mustExist(
    findRow(tx, restaurantOrders, kitchenOrderId),
  )
  if (status !== 'completed' || orderType === 'dine-in') return
  // nobody can tell whether it was paid before the customer cancelled it
  if (orderIn(delivered).status === 'cancelled') return
  const ticketId = findSaleOfOrder(tx, orderId)?.id
  const ticket = ticketId === undefined ? undefined : findRow(tx, sales, ticketId)
  insertRow(tx, onlineOrderHandOvers, {
    orderId,
    kitchenOrderId,
    orderJson: payloadJson,
    amountCents: ticket?.totalCents ?? orderIn(delivered).totalCents,
    shiftId: cashShiftId !== null && findRow(tx, shifts, cashShiftId)?.status === 'open' ? cashShiftId : null,
    userId,
    handedOverAt: completedAt ?? isoNow(),
    status: ticket && heldIds.includes(ticket.id) ? 'at register' : 'waiting',
  })
}

/** What another device or a person has to look at stays due after its hand-over. */
const isToCollect = (order: DeliveredOrder): boolean =>
  order.kind === 'drive-thru' &&
  order.remoteStatus !== 'cancelled' &&
  order.paymentStatus !== 'paid' &&
  order.paidElsewhereAt === null &&
  order.state !== 'OBSERVER' &&
  order.state !== 'REVIEW'
