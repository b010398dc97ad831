import { desc, eq } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { onlineOrderInbox } from '#main/online/tables.ts'
import { findRow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { awaitsClaim } from '../platform/hand-over.ts'
import { payments, saleLineItems, sales } from '../tables.ts'

type DeliveredOrder = Pick<
  typeof onlineOrderInbox.$inferSelect,
  'orderId' | 'remoteStatus' | 'paymentStatus' | 'state' | 'processingDeviceId' | 'deviceId'
>

/** Refuses unless the sale is a ticket that may be completed now. Online ordering checks its own orders. */
export function assertResumable(db: Reader, saleId: string, { atRegister }: { atRegister: boolean }): void {
  const order = atRegister ? orderOfTicket(db, saleId) : undefined
  if (order && awaitsClaim(db, order.orderId)) throw refusal(orderMessages.onlineOrderPaid)
  if (findRow(db, sales, saleId)?.status !== 'suspended') {
    // the customer has paid online while the cashier had the ticket open
    const isPaid = order?.paymentStatus === 'paid'
    throw refusal(isPaid ? orderMessages.onlineOrderPaid : saleMessages.ticketNotResumable)
  }
  if (order) assertCollectable(order)
}

export function orderOfTicket(db: Reader, saleId: string): DeliveredOrder | undefined {
  const { orderId, remoteStatus, paymentStatus, state, processingDeviceId, deviceId, updatedAt, seq } =
    onlineOrderInbox
  return (
    db
      .select({ orderId, remoteStatus, paymentStatus, state, processingDeviceId, deviceId })
      .from(onlineOrderInbox)
      .where(eq(onlineOrderInbox.saleId, saleId))
      // a device that was linked again has the order under two namespaces: the newer row counts
      .orderBy(desc(updatedAt), desc(seq))
      .get()
  )
}

/**
 * Another device has the order. One that nobody has claimed, as after the orders were polled, is claimed when its invoice
 * is reported.
 */
export const isTaken = ({ state, processingDeviceId, deviceId }: DeliveredOrder): boolean =>
  state === 'OBSERVER' || (processingDeviceId !== null && processingDeviceId !== deviceId)

/** Nobody may take money for an order that is cancelled, paid, or another device's to collect. */
export function assertCollectable(order: DeliveredOrder | undefined): void {
  const isClosed = order?.remoteStatus === 'cancelled' || order?.paymentStatus === 'paid'
  if (!order || isClosed || order.state === 'REVIEW' || isTaken(order))
    throw refusal(orderMessages.orderNotCollectable)
}

/** What the ticket holds. Any cashier may sell it at the platform's prices. */
export const ticketLines = prepared((db, saleId: Slot<string>) =>
  db
    .select({
      id: saleLineItems.id,
      productId: saleLineItems.productId,
      productName: saleLineItems.productName,
      productNameAr: saleLineItems.productNameAr,
      unitPriceCents: saleLineItems.unitPriceCents,
    })
    .from(saleLineItems)
    .where(eq(saleLineItems.saleId, saleId)),
)

/** Deletes a ticket's lines, with their modifiers, and its payments: the completion writes them anew. */
export function emptyTicket(tx: Tx, saleId: string): void {
  tx.delete(saleLineItems).where(eq(saleLineItems.saleId, saleId)).run()
  tx.delete(payments).where(eq(payments.saleId, saleId)).run()
}
