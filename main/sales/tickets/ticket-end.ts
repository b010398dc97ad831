import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { findRow, type Reader } from '#main/runtime/index.ts'
import { sales } from '../tables.ts'
import { orderOfTicket } from './resume-ticket.ts'

/** Tells a cashier who has a ticket open why it can no longer be sold, before they take money for it. */
export function assertStillOpen(db: Reader, saleId: string): void {
  const status = findRow(db, sales, saleId)?.status
  const order = orderOfTicket(db, saleId)
  if (status === 'completed') throw refusal(orderMessages.onlineOrderPaid)
  if (status !== 'suspended') throw refusal(orderMessages.onlineOrderChanged)
  if (order?.remoteStatus === 'cancelled') throw refusal(orderMessages.onlineOrderCancelled)
  if (order?.paymentStatus === 'paid') throw refusal(orderMessages.onlineOrderPaid)
  if (order?.state === 'REVIEW') throw refusal(orderMessages.onlineOrderNeedsReview)
  if (order && !order.claimToken) throw refusal(orderMessages.onlineOrderTaken)
}
