import { type Db, isoNow } from '#main/runtime/index.ts'
import { findHandOver, findInvoicedSale } from '#main/sales/index.ts'
import { assertUnpaid, type ClosedBy, closeWithoutSale, requireOnlineOrder } from './close-without-sale.ts'
import { endWithoutCash } from './hand-over/missing-cash.ts'

/**
 * Staff were paid for an order in another way, such as by entering it at the register by hand. It gets no sale of its own
 * any more, also if the platform calls it paid later, and the kitchen goes on making it. The cash that its hand-over was
 * thought to bring is no longer expected.
 */
export const notePaidElsewhere = (db: Db, kitchenOrderId: string, by: ClosedBy): void =>
  db.transaction(tx => {
    const order = requireOnlineOrder(tx, kitchenOrderId)
    if (order.paidElsewhereAt !== null) return
    const handOver = findHandOver(tx, order.orderId)
    if (handOver?.status === 'waiting' && !findInvoicedSale(tx, order.orderId)) endWithoutCash(tx, handOver)
    else assertUnpaid(tx, order)
    closeWithoutSale(tx, order, { paidElsewhereAt: isoNow() }, 'online-order.paid-elsewhere', by)
  })
