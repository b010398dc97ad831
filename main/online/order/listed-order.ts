/*
 * Completes a stored order with what other records say of it at the time of the call: its sale, a
 * payment made elsewhere and a change that is still unsettled. It only reads and returns a new
 * object.
 */
import { and, eq, isNotNull } from 'drizzle-orm'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { cashTaken, paymentState, unsettledOf } from '#main/restaurant/index.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { findSaleOfOrder } from '#main/sales/index.ts'
import { findChange } from '../changes/find-change.ts'
import { onlineOrderInbox } from '../tables.ts'

/**
 * The row's existence is the answer, as an order without paidElsewhereAt yields none.
 */
const selectPaidElsewhere = prepared((db, onlineOrderId: Slot<string>) =>
  db
    .select({ id: onlineOrderInbox.id })
    .from(onlineOrderInbox)
    .where(and(eq(onlineOrderInbox.orderId, onlineOrderId), isNotNull(onlineOrderInbox.paidElsewhereAt))),
)

/** An order with the sale that it has now, and what is to be done about its money. */
export function listedOrder(db: Reader, order: OnlineOrderMapping): OnlineOrderMapping {
  const sale = findSaleOfOrder(db, order.onlineOrderId)
  const unsettled = unsettledOf(findChange(db, order.onlineOrderId))
  const isPaidElsewhere = selectPaidElsewhere.get(db, order.onlineOrderId) !== undefined
  // What is found goes after the order's own fields to override them; without a sale, the stored
  // saleId and saleLinked stay. No record of cash gives undefined, which isn't false, so nothing
  // counts as taken.
  return {
    ...order,
    ...(sale && { saleId: sale.id, saleLinked: true }),
    payment: paymentState(sale, isPaidElsewhere ? 'paid' : order.paymentStatus, {
      isTaken: cashTaken(db, order.kitchenOrderId)?.isSold === false,
    }),
    ...(unsettled && { unsettled }),
  }
}
