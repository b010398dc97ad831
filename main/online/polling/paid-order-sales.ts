import { setImmediate } from 'node:timers/promises'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { kitchenOrderAdapter as kitchen } from '#main/restaurant/index.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { findRow, isoNow, reasonOf } from '#main/runtime/index.ts'
import type { PlatformOrderSaleInput } from '#main/sales/index.ts'
import type { PollingParts } from './polling-parts.ts'

const RETRIED_AT_ONCE = 5

/** Records the orders that were paid on the platform as sales. A repeat is answered with the same sale. */
export class PaidOrderSales {
  readonly #parts: PollingParts
  /** Why each order could not be recorded when it was last tried, the longest ago first. */
  readonly #failures = new Map<string, string>()

  constructor(parts: PollingParts) {
    this.#parts = parts
  }

  /** Never fails: what can't be recorded now is tried again after later pulls. */
  async recordPaidSale(mapping: OnlineOrderMapping): Promise<void> {
    const { store, sales, log } = this.#parts
    const { onlineOrderId, kitchenOrderId, orderNumber } = mapping
    if (mapping.saleLinked) return
    const previously = this.#failures.get(onlineOrderId)
    this.#failures.delete(onlineOrderId)
    try {
      const { saleId } = await sales.completeFromPlatformOrder(saleInput(mapping))
      this.#linkSale(kitchenOrderId, saleId)
      const current = store.findMapping(onlineOrderId) ?? mapping
      store.upsertMapping({ ...current, saleId, saleLinked: true, updatedAt: isoNow() })
      const reference = orderNumber === null ? onlineOrderId.slice(0, 8) : `#${orderNumber}`
      log('info', `online order ${reference}: paid platform order recorded as sale ${saleId}`)
    } catch (failure) {
      const reason = reasonOf(failure)
      this.#failures.set(onlineOrderId, reason)
      if (reason !== previously)
        log('warn', `paid online order could not be recorded as a sale: ${reason} — will retry`)
    }
  }

  /** A few at a time; those that were never tried go first, then those that were tried the longest ago. */
  async retryPendingPaidSales(signal?: AbortSignal): Promise<void> {
    const pending = new Map(
      this.#parts.store
        .listMappings()
        .filter(awaitsSale)
        .map(mapping => [mapping.onlineOrderId, mapping]),
    )
    const failed = [...this.#failures.keys()].flatMap(id => pending.get(id) ?? [])
    const untried = [...pending.values()].filter(({ onlineOrderId }) => !this.#failures.has(onlineOrderId))
    for (const mapping of [...untried, ...failed].slice(0, RETRIED_AT_ONCE)) {
      await setImmediate()
      signal?.throwIfAborted()
      await this.recordPaidSale(mapping)
    }
  }

  #linkSale(kitchenOrderId: string, saleId: string): void {
    this.#parts.db.transaction(tx => {
      const order = findRow(tx, restaurantOrders, kitchenOrderId)
      if (!order || order.saleId === saleId) return
      kitchen.linkSale(tx, kitchenOrderId, saleId)
      kitchen.audit(tx, 'online-order.link-sale', kitchenOrderId, { saleId })
    })
  }
}

const awaitsSale = ({ paymentStatus, saleLinked, saleId, posStatus }: OnlineOrderMapping): boolean =>
  paymentStatus === 'paid' && !saleLinked && (saleId !== null || posStatus !== 'cancelled')

/** Without product ids and payment method: the products are found by name, and "card" is recorded. */
const saleInput = (order: OnlineOrderMapping): PlatformOrderSaleInput => ({
  onlineOrderId: order.onlineOrderId,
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
