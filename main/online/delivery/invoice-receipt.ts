/*
 * Builds the message that reports an order's invoice: the outbox row only names the sale, while
 * amounts and payment methods are read from the sales tables at each try.
 */
import { eq } from 'drizzle-orm'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import { hasClaim } from './claim-order.ts'
import type { DeliveredOrder } from './delivered-orders.ts'
import type { WaitingInvoice } from './invoice-outbox.ts'

const selectMethods = prepared((db, saleId: Slot<string>) =>
  db
    .select({ method: payments.method })
    .from(payments)
    .where(eq(payments.saleId, saleId))
    .orderBy(payments.seq),
)

export type InvoiceEvent = ReturnType<typeof invoiceEvent>

/** What the platform hears of an order's invoice. Fails unless this device has claimed the order. */
export function invoiceEvent(
  db: Reader,
  { eventId, orderId, kind, payloadJson }: WaitingInvoice,
  order: DeliveredOrder | undefined,
) {
  const { saleId }: { saleId: string } = JSON.parse(payloadJson) // written by the sale's trigger
  const sale = findRow(db, sales, saleId)
  // A completed sale that belongs to another order doesn't count.
  const isInvoice =
    sale?.status === 'completed' && sale.platformOrderId === orderId && sale.invoiceNumber !== null
  // Thrown before the try begins; the caller marks the row FAILED, and it comes due again later.
  if (!order || !hasClaim(order) || !isInvoice) throw new Error('INVOICE_RECEIPT_NOT_READY')
  // With 2000 paid and 150 given back as change, paidCents is 1850.
  const { invoiceNumber, totalCents, amountPaidCents, changeCents } = sale
  // In order of payment; card, cash, card is reported as card, cash.
  const methods = selectMethods.all(db, saleId).map(({ method }) => method)
  return {
    eventId,
    orderId,
    kind,
    claimToken: order.claimToken,
    saleId,
    invoiceNumber,
    totalCents,
    paidCents: amountPaidCents - changeCents,
    paymentMethods: [...new Set(methods)],
  }
}
