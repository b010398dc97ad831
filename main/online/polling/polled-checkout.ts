import type { AuthenticatedUser } from '#contract/access.ts'
import type { DeliveredOrder } from '../delivery/delivered-orders.ts'
import { findDelivered, orderIn } from '../delivery/delivered-orders.ts'
import { OrderBilling } from '../delivery/order-billing.ts'
import { remakeOrder } from './kitchen-order.ts'
import { orderOf } from './order-record.ts'
import { keepPolled, newestOfKitchenOrder, POLLED } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/** Opens polled orders at the register. The platform needn't be asked, nor be in reach. */
export class PolledCheckout {
  readonly #parts: PollingParts
  readonly #billing: OrderBilling

  constructor(parts: PollingParts) {
    this.#parts = parts
    this.#billing = new OrderBilling(parts.db, parts.sales)
  }

  /** The order was polled when it came last: durable delivery doesn't have it to give. */
  isPolled(kitchenOrderId: string): boolean {
    const { db, store } = this.#parts
    const order = newestOfKitchenOrder(db, kitchenOrderId)
    return order
      ? order.namespace === POLLED.namespace
      : store.findByKitchenOrder(kitchenOrderId) !== undefined
  }

  /** Opens an order that awaits payment as a ticket, and returns the ticket's sale. */
  open(kitchenOrderId: string, actor: AuthenticatedUser): string {
    const newest = newestOfKitchenOrder(this.#parts.db, kitchenOrderId)
    const isKept = newest?.namespace === POLLED.namespace || newest?.state === 'REVIEW'
    return this.#billing.openTicket(isKept ? newest : this.#adopt(kitchenOrderId, newest), actor)
  }

  /** It is from before polled orders stood in the inbox, or from when the platform had durable delivery. */
  #adopt(kitchenOrderId: string, delivered: DeliveredOrder | undefined): DeliveredOrder | undefined {
    const { db, store } = this.#parts
    const record = store.findByKitchenOrder(kitchenOrderId)
    const order = delivered ? orderIn(delivered) : record && orderOf(record)
    if (!order) return undefined
    return db.transaction(tx => {
      if (record) remakeOrder(tx, record)
      keepPolled(tx, order, kitchenOrderId, record?.saleId)
      return findDelivered(tx, POLLED, order.orderId)
    })
  }
}
