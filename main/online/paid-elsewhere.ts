import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { cancelTicket, findHandOver, findInvoicedSale, findSaleOfOrder } from '#main/sales/index.ts'
import { updateDelivered } from './delivery/delivered-orders.ts'
import { ticketLink } from './delivery/ticket-link.ts'
import { endWithoutCash } from './hand-over/missing-cash.ts'
import { newestOfKitchenOrder } from './polling/polled-orders.ts'

/**
 * Staff were paid for an order in another way, such as by entering it at the register by hand. It gets no sale of its own
 * any more, also if the platform calls it paid later. Cash that its hand-over was thought to bring is expected no more. `heldIds` are the tickets that registers have open.
 */
export const notePaidElsewhere = (
  db: Db,
  kitchenOrderId: string,
  actor: AuthenticatedUser,
  heldIds: readonly string[],
): void =>
  db.transaction(tx => {
    const order = newestOfKitchenOrder(tx, kitchenOrderId)
    if (!order) throw notFound(orderMessages.orderNotFound)
    const { orderId, remoteStatus, paymentStatus, paidElsewhereAt } = order
    if (paidElsewhereAt !== null) return
    const handOver = findHandOver(tx, orderId)
    if (handOver?.status === 'waiting' && !findInvoicedSale(tx, orderId)) endWithoutCash(tx, handOver)
    else {
      if (remoteStatus === 'cancelled') throw refusal(orderMessages.onlineOrderCancelled)
      if (paymentStatus === 'paid' || findInvoicedSale(tx, orderId))
        throw refusal(orderMessages.onlineOrderPaid)
      if (kitchen.getStatus(tx, kitchenOrderId) !== 'completed')
        throw refusal(orderMessages.orderNotHandedOver)
    }
    const ticket = findSaleOfOrder(tx, orderId)
    if (ticket && heldIds.includes(ticket.id)) throw refusal(orderMessages.onlineOrderAtRegister)
    if (ticket) cancelTicket(tx, ticket.id, actor, ticketLink)
    updateDelivered(tx, orderId, { paidElsewhereAt: isoNow(), error: null })
    recordChange(tx, {
      actor,
      action: 'online-order.paid-elsewhere',
      entity: 'RestaurantOrder',
      entityId: kitchenOrderId,
      newValue: { onlineOrderId: orderId },
    })
  })
