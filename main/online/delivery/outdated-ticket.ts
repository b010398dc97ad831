import type { Tx } from '#main/runtime/index.ts'
import { awaitsClaim, cancelTicket, findSaleOfOrder } from '#main/sales/index.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { allDelivered, orderIn } from './delivered-orders.ts'
import { ticketLink } from './ticket-link.ts'

/**
 * A ticket holds what was ordered when it was opened. If the customer orders something else, it ends, and the cashier
 * opens the order anew: nobody would cook or pay for what was added.
 */
export function endOutdatedTicket(tx: Tx, order: NormalizedOnlineOrder): void {
  const items = itemsOf(order)
  // what was handed over is sold as it was
  if (awaitsClaim(tx, order.orderId)) return
  if (allDelivered(tx, order.orderId).every(row => itemsOf(orderIn(row)) === items)) return
  const ticket = findSaleOfOrder(tx, order.orderId)
  if (ticket?.status === 'suspended') cancelTicket(tx, ticket.id, null, ticketLink)
}

/** In any order. */
const itemsOf = ({ items }: NormalizedOnlineOrder): string =>
  items
    .map(item => JSON.stringify(item))
    .sort()
    .join()
