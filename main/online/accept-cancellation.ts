import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { Db } from '#main/runtime/index.ts'
import { assertUnpaid, type ClosedBy, closeWithoutSale, requireOnlineOrder } from './close-without-sale.ts'
import { orderIn } from './delivery/delivered-orders.ts'

/** The customer cancelled an order that was served already, and staff take no money for it. */
export const acceptCancellation = (db: Db, kitchenOrderId: string, by: ClosedBy): void =>
  db.transaction(tx => {
    const order = requireOnlineOrder(tx, kitchenOrderId)
    if (order.remoteStatus === 'cancelled') return
    if (orderIn(order).status !== 'cancelled') throw refusal(orderMessages.orderNotCancelled)
    assertUnpaid(tx, order)
    closeWithoutSale(tx, order, { remoteStatus: 'cancelled' }, 'online-order.accept-cancellation', by)
  })
