import { eq } from 'drizzle-orm'
import { UNKNOWN_PAYMENT_METHOD } from '#main/restaurant/index.ts'
import { insertRow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { isTender, methodKey, type Tender } from '../order/payment-method.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlinePaymentMethods } from '../tables.ts'
import { type DeliveredOrder, orderIn, updateDelivered } from './delivered-orders.ts'

const selectMethod = prepared((db, method: Slot<string>) =>
  db
    .select({ countsAs: onlinePaymentMethods.countsAs })
    .from(onlinePaymentMethods)
    .where(eq(onlinePaymentMethods.method, method)),
)

/** How the money of an order counts; undefined until a person has said it of the order or its method. */
export function tenderOf(db: Reader, order: DeliveredOrder): Tender | undefined {
  if (order.countsAs !== null) return order.countsAs
  const method = methodKey(orderIn(order).paymentMethod)
  return isTender(method) ? method : selectMethod.get(db, method)?.countsAs
}

/**
 * The order is sold as a person has said. After "card", so are its method's next orders; after "cash" they are asked about
 * again, so that a wrong answer stays with the one order.
 */
export function noteTender(tx: Tx, order: DeliveredOrder, countsAs: Tender): void {
  updateDelivered(tx, order.orderId, { countsAs })
  const method = methodKey(orderIn(order).paymentMethod)
  tx.delete(onlinePaymentMethods).where(eq(onlinePaymentMethods.method, method)).run()
  if (countsAs === 'card') insertRow(tx, onlinePaymentMethods, { method, countsAs })
}

/**
 * How an order stands in the inbox that nothing else keeps from being sold. One about which a person was asked waits for
 * the answer, also once its method is known: staff may have sold it by hand meanwhile.
 */
export function receivedState(order: NormalizedOnlineOrder, known: readonly DeliveredOrder[]) {
  const isAsked = known.some(({ state, error }) => state === 'REVIEW' && error === UNKNOWN_PAYMENT_METHOD)
  return isAsked && order.paymentStatus === 'paid' && !isTender(methodKey(order.paymentMethod))
    ? ({ state: 'REVIEW', error: UNKNOWN_PAYMENT_METHOD } as const)
    : ({ state: 'RECEIVED', error: null } as const)
}
