import type { Tx } from '#main/runtime/index.ts'
import { awaitsClaim, cancelTicket, findSaleOfOrder } from '#main/sales/index.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { allDelivered, orderIn } from './delivered-orders.ts'
import { ticketLink } from './ticket-link.ts'

/**
 * A ticket holds what was ordered when it was opened, and comes to what was owed then. If either changes, it ends, and the
 * cashier opens the order anew: nobody would cook or pay for what was added.
 */
export function endOutdatedTicket(tx: Tx, order: NormalizedOnlineOrder): void {
  // what was handed over is sold as it was
  if (awaitsClaim(tx, order.orderId)) return
  const sold = contentOf(order)
  if (allDelivered(tx, order.orderId).every(row => contentOf(orderIn(row)) === sold)) return
  const ticket = findSaleOfOrder(tx, order.orderId)
  if (ticket?.status === 'suspended') cancelTicket(tx, ticket.id, null, ticketLink)
}

/** The items in any order. */
const contentOf = ({ items, totalCents }: NormalizedOnlineOrder): string =>
  [totalCents, ...items.map(item => JSON.stringify(item)).sort()].join()
