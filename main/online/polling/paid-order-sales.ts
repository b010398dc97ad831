import { setImmediate } from 'node:timers/promises'
import { findRow, isoNow, reasonOf } from '#main/runtime/index.ts'
import { findHandOver } from '#main/sales/index.ts'
import {
  type DeliveredOrder,
  findDelivered,
  noteError,
  orderIn,
  updateDelivered,
} from '../delivery/delivered-orders.ts'
import { saleError } from '../delivery/failure-code.ts'
import { OrderBilling } from '../delivery/order-billing.ts'
import { paidPolledOrders } from '../delivery/unbilled-orders.ts'
import { noteSold } from '../hand-over/note-sold.ts'
import { unsoldHandOvers } from '../hand-over/unsold-hand-overs.ts'
import { onlineOrderInbox } from '../tables.ts'
import { adoptHandOvers } from './adopt-hand-overs.ts'
import { POLLED, tellKitchen } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/** Records the orders that were paid on the platform as sales. A repeat is answered with the same sale. */
export class PaidOrderSales {
  readonly #parts: PollingParts
  readonly #billing: OrderBilling

  constructor(parts: PollingParts) {
    this.#parts = parts
    this.#billing = new OrderBilling(parts.db, parts.sales)
  }

  /** Never fails: what can't be recorded now is noted on the order, and tried again after later pulls. */
  async recordPaidSale(onlineOrderId: string): Promise<void> {
    const { db, log } = this.#parts
    await setImmediate() // a sale is work enough at a time
    const order = findDelivered(db, POLLED, onlineOrderId)
    if (!order || order.paidElsewhereAt !== null || order.state === 'REVIEW') return
    try {
      const handOver = findHandOver(db, onlineOrderId)
      const sale =
        handOver?.status === 'waiting'
          ? this.#billing.sellHandedOver(order, handOver)
          : this.#billing.recordPaid(order, 'card')
      const { saleId } = (await sale) ?? {}
      if (!saleId) return
      this.#linkSale(order, saleId)
      if (handOver) noteSold(db, onlineOrderId)
      const { orderNumber } = orderIn(order)
      const reference = orderNumber === null ? onlineOrderId.slice(0, 8) : `#${orderNumber}`
      log('info', `online order ${reference}: paid platform order recorded as sale ${saleId}`)
    } catch (failure) {
      const error = saleError(failure)
      // it is tried again after every pull
      if (error !== order.error)
        log('warn', `paid online order could not be recorded as a sale: ${reasonOf(failure)} — will retry`)
      noteError(db, order, error)
    }
  }

  /** A few at a time; those that were tried least recently go first. */
  async retryPendingPaidSales(signal?: AbortSignal): Promise<void> {
    const { db } = this.#parts
    // from when the platform had durable delivery: now nobody has to give the order to this device
    adoptHandOvers(db)
    for (const { id } of [...unsoldHandOvers(db, POLLED), ...paidPolledOrders(db, POLLED)]) {
      signal?.throwIfAborted()
      const order = findRow(db, onlineOrderInbox, id)
      if (order) await this.recordPaidSale(order.orderId)
    }
  }

  #linkSale({ orderId, kitchenOrderId }: DeliveredOrder, saleId: string): void {
    const { db, store } = this.#parts
    db.transaction(tx => {
      updateDelivered(tx, orderId, { saleId, state: 'LINKED', error: null })
      tellKitchen(tx, kitchenOrderId, saleId)
    })
    const record = store.findMapping(orderId)
    if (record) store.upsertMapping({ ...record, saleId, saleLinked: true, updatedAt: isoNow() })
  }
}
