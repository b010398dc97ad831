import type { AuditAction } from '#common/audit-actions.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { recordChange } from '#main/access/index.ts'
import type { Reader, Tx } from '#main/runtime/index.ts'
import { awaitsClaim, cancelTicket, findInvoicedSale, findSaleOfOrder } from '#main/sales/index.ts'
import { type DeliveredOrder, updateDelivered } from './delivery/delivered-orders.ts'
import { ticketLink } from './delivery/ticket-link.ts'
import { newestOfKitchenOrder } from './polling/polled-orders.ts'

export interface ClosedBy {
  readonly actor: AuthenticatedUser
  /** The tickets that registers have open. */
  readonly heldIds: readonly string[]
}

export function requireOnlineOrder(db: Reader, kitchenOrderId: string): DeliveredOrder {
  const order = newestOfKitchenOrder(db, kitchenOrderId)
  if (!order) throw notFound(orderMessages.orderNotFound)
  return order
}

export function assertUnpaid(db: Reader, order: DeliveredOrder): void {
  const { orderId, remoteStatus, paymentStatus, paidElsewhereAt } = order
  if (awaitsClaim(db, orderId)) throw refusal(orderMessages.onlineOrderPaid)
  if (remoteStatus === 'cancelled') throw refusal(orderMessages.onlineOrderCancelled)
  if (paymentStatus === 'paid' || paidElsewhereAt !== null || findInvoicedSale(db, orderId))
    throw refusal(orderMessages.onlineOrderPaid)
}

/** Nobody is to collect the order any more. `as` is what its rows hold of that; the kitchen isn't told. */
export function closeWithoutSale(
  tx: Tx,
  { orderId, kitchenOrderId }: DeliveredOrder,
  as: Partial<DeliveredOrder>,
  action: AuditAction,
  { actor, heldIds }: ClosedBy,
): void {
  const ticket = findSaleOfOrder(tx, orderId)
  if (ticket && heldIds.includes(ticket.id)) throw refusal(orderMessages.onlineOrderAtRegister)
  if (ticket) cancelTicket(tx, ticket.id, actor, ticketLink)
  updateDelivered(tx, orderId, { ...as, error: null })
  recordChange(tx, {
    actor,
    action,
    entity: 'RestaurantOrder',
    entityId: kitchenOrderId,
    newValue: { onlineOrderId: orderId },
  })
}
