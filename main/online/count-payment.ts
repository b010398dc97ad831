/*
 * Settles an open question about an online payment, all in one transaction: it checks that the
 * question still stands, releases the order's inbox rows, stores the answer and records who gave
 * it. No sale is completed here.
 */
import { and, eq, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { CountPaymentInput } from '#contract/online.ts'
import { recordChange } from '#main/access/index.ts'
import { ASKS_FOR_PAYMENT, kitchenOrderAdapter as kitchen, readAskedPayment } from '#main/restaurant/index.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { cancelTicket, findSaleOfOrder } from '#main/sales/index.ts'
import { type DeliveredOrder, orderIn, updateDelivered } from './delivery/delivered-orders.ts'
import { noteTender } from './delivery/known-methods.ts'
import { ticketLink } from './delivery/ticket-link.ts'
import { changedAt } from './order/platform-time.ts'
import { keepPolled, newestOfKitchenOrder } from './polling/polled-orders.ts'
import { onlineOrderInbox } from './tables.ts'

/**
 * Somebody says how the money counts that a customer has paid online by a method unknown until now. As cash or by card, the
 * next pass sells the order.
 */
export const countPayment = (
  db: Db,
  { orderId: kitchenOrderId, paidBy, countsAs }: CountPaymentInput,
  actor: AuthenticatedUser,
  { isPolled }: { readonly isPolled: boolean },
): void =>
  db.transaction(tx => {
    // Both the check and the answer rest on the newest row of this kitchen order.
    const row = newestOfKitchenOrder(tx, kitchenOrderId)
    // The method has to match too, or an answer could settle a question its giver never saw.
    // Repeating the stored answer returns quietly; a different one is refused.
    if (!row || readAskedPayment(tx, kitchenOrderId) !== paidBy) {
      // another screen may have been faster
      if (row && answerOf(row) === countsAs) return
      throw refusal(orderMessages.onlinePaymentNotAsked)
    }
    const order = orderIn(row)
    // Rows with a sale go back to LINKED, the others to RECEIVED. Rows that don't ask for payment
    // keep their state.
    tx.update(onlineOrderInbox)
      .set({ state: sql`iif("saleId" IS NULL, 'RECEIVED', 'LINKED')`, error: null })
      .where(and(eq(onlineOrderInbox.kitchenOrderId, kitchenOrderId), ASKS_FOR_PAYMENT))
      .run()
    // An open ticket is cancelled, or the order could be sold a second time from it. The method
    // isn't noted, so the next order asks again.
    if (countsAs === 'by hand') {
      const ticket = findSaleOfOrder(tx, row.orderId)
      if (ticket?.status === 'suspended') cancelTicket(tx, ticket.id, actor, ticketLink)
      updateDelivered(tx, row.orderId, { paidElsewhereAt: isoNow() })
    } else {
      noteTender(tx, row, countsAs)
      if (countsAs === 'cash') kitchen.noteCashPayment(tx, kitchenOrderId, changedAt(order))
      // it may have come while the platform had durable delivery
      if (isPolled) keepPolled(tx, order, kitchenOrderId)
    }
    recordChange(tx, {
      actor,
      action: 'online-order.count-payment',
      entity: 'RestaurantOrder',
      entityId: kitchenOrderId,
      newValue: { onlineOrderId: row.orderId, paidBy, countsAs },
    })
  })

/**
 * The mark for "by hand" goes first, since that answer leaves `countsAs` untouched. Null means no
 * answer yet and equals none that can be given.
 */
const answerOf = ({ paidElsewhereAt, countsAs }: DeliveredOrder): CountPaymentInput['countsAs'] | null =>
  paidElsewhereAt === null ? countsAs : 'by hand'
