/*
 * Ties a sale to an online order and unties it again, keeping the kitchen order and the inbox rows
 * in step within the caller's transaction. While the ticket is open, its lines are kept as JSON in
 * the inbox.
 */
import { and, eq, sql } from 'drizzle-orm'
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import type { OrderLink } from '#main/sales/index.ts'
import { onlineOrderInbox } from '../tables.ts'
import { allDelivered, orderIn } from './delivered-orders.ts'
import { ticketLines } from './ticket-lines.ts'

const { kitchenOrderId, orderId, saleId: linkedSaleId, state } = onlineOrderInbox

/** The link between an order and its ticket, in the kitchen and in the inbox. */
export const ticketLink: OrderLink = {
  link(tx, saleId, order) {
    kitchenOrderAdapter.linkSale(tx, order.kitchenOrderId, saleId)
    const [delivered] = allDelivered(tx, order.orderId)
    const lines = delivered && ticketLines(tx, saleId, orderIn(delivered).items)
    tx.update(onlineOrderInbox)
      .set({ saleId, state: 'LINKED', ticketJson: lines ? JSON.stringify(lines) : null })
      .where(and(eq(kitchenOrderId, order.kitchenOrderId), eq(orderId, order.orderId)))
      .run()
  },

  release(tx, saleId) {
    const isOfTicket = eq(linkedSaleId, saleId)
    // The kitchen orders are found by the sale id, so this must come before the update that clears
    // it.
    for (const order of tx.select({ kitchenOrderId }).from(onlineOrderInbox).where(isOfTicket).all())
      kitchenOrderAdapter.releaseSale(tx, order.kitchenOrderId, saleId)
    // Only LINKED goes back to RECEIVED; a row in another state, such as REVIEW, keeps it.
    tx.update(onlineOrderInbox)
      .set({ saleId: null, ticketJson: null, state: sql`iif(${state} = 'LINKED', 'RECEIVED', ${state})` })
      .where(isOfTicket)
      .run()
  },

  // The rows keep their sale here; just the stored lines go.
  soldAsOrdered: (tx, saleId) =>
    void tx.update(onlineOrderInbox).set({ ticketJson: null }).where(eq(linkedSaleId, saleId)).run(),
}
