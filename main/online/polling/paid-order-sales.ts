import { setImmediate } from 'node:timers/promises'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { findRow, inSlices, isoNow, reasonOf } from '#main/runtime/index.ts'
import type { PlatformOrderSaleInput } from '#main/sales/index.ts'
import {
  type DeliveredOrder,
  findDelivered,
  noteError,
  orderIn,
  updateDelivered,
} from '../delivery/delivered-orders.ts'
import { saleError } from '../delivery/failure-code.ts'
import { paidPolledOrders } from '../delivery/unbilled-orders.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { onlineOrderInbox } from '../tables.ts'
import { orderOf } from './order-record.ts'
import { keepPolled, POLLED, tellKitchen } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/** Records the orders that were paid on the platform as sales. A repeat is answered with the same sale. */
export class PaidOrderSales {
  readonly #parts: PollingParts

  constructor(parts: PollingParts) {
    this.#parts = parts
  }

  /** After a start: the inbox may be older than the records, as after a restore, or hold no polled orders yet. */
  async adoptRecords(signal?: AbortSignal): Promise<void> {
    const { db, store } = this.#parts
    for await (const records of inSlices(store.listMappings(), 50)) {
      signal?.throwIfAborted()
      for (const record of records) {
        const row = findDelivered(db, POLLED, record.onlineOrderId)
        const isBehind = row ? isSettled(orderOf(record)) && !isSettled(orderIn(row)) : awaitsSale(record)
        if (isBehind)
          db.transaction(tx => keepPolled(tx, orderOf(record), record.kitchenOrderId, record.saleId))
      }
    }
  }

  /** Never fails: what can't be recorded now is noted on the order, and tried again after later pulls. */
  async recordPaidSale(onlineOrderId: string): Promise<void> {
    const { db, sales, log } = this.#parts
    const order = findDelivered(db, POLLED, onlineOrderId)
    if (!order) return
    try {
      const { saleId } = await sales.completeFromPlatformOrder(saleInput(orderIn(order)))
      this.#linkSale(order, saleId)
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
    for (const { id } of paidPolledOrders(this.#parts.db, POLLED)) {
      await setImmediate()
      signal?.throwIfAborted()
      const order = findRow(this.#parts.db, onlineOrderInbox, id)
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

const awaitsSale = ({ paymentStatus, saleLinked, posStatus }: OnlineOrderMapping): boolean =>
  paymentStatus === 'paid' && !saleLinked && posStatus !== 'cancelled'

const isSettled = ({ paymentStatus, status }: NormalizedOnlineOrder): boolean =>
  paymentStatus === 'paid' || status === 'cancelled'

/** Without product ids and payment method: the products are found by name, and "card" is recorded. */
const saleInput = (order: NormalizedOnlineOrder): PlatformOrderSaleInput => ({
  onlineOrderId: order.orderId,
  orderNumber: order.orderNumber,
  kind: order.kind,
  tableName: order.tableName,
  items: order.items.map(({ productName, quantity, lineTotalCents, manualAddition }) => ({
    productName,
    quantity,
    lineTotalCents,
    ...(manualAddition && { manualAddition }),
  })),
})
