import type { Label } from '#common/label.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { findRow, type Reader } from '#main/runtime/index.ts'
import { awaitsClaim } from '../platform/hand-over.ts'
import { sales } from '../tables.ts'
import { isTaken, orderOfTicket } from './resume-ticket.ts'

/** Why a ticket can no longer be sold, for a cashier who still has it open; null while it can. */
export function ticketEnd(db: Reader, saleId: string): Label | null {
  const status = findRow(db, sales, saleId)?.status
  const order = orderOfTicket(db, saleId)
  if (status === 'completed' || (order && awaitsClaim(db, order.orderId)))
    return orderMessages.onlineOrderPaid
  if (status !== 'suspended') return orderMessages.onlineOrderChanged
  if (order?.remoteStatus === 'cancelled') return orderMessages.onlineOrderCancelled
  if (order?.paymentStatus === 'paid') return orderMessages.onlineOrderPaid
  if (order?.state === 'REVIEW') return orderMessages.onlineOrderNeedsReview
  return order && isTaken(order) ? orderMessages.onlineOrderTaken : null
}
