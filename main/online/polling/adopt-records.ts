import { setImmediate } from 'node:timers/promises'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { kitchenOrderAdapter as kitchen, OPEN_STATUSES } from '#main/restaurant/index.ts'
import { type Db, inSlices } from '#main/runtime/index.ts'
import { findDelivered, orderIn } from '../delivery/delivered-orders.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { remakeOrder } from './kitchen-order.ts'
import { orderOf } from './order-record.ts'
import { keepPolled, POLLED } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/**
 * After a start the database may be older than the records, as after a restore, be another business's, or hold no polled
 * orders yet. The platform tells nothing more of an order that doesn't change.
 */
export async function adoptRecords({ db, store }: PollingParts, signal?: AbortSignal): Promise<void> {
  for await (const records of inSlices(store.listMappings().reverse(), 50))
    for (const record of records) {
      signal?.throwIfAborted()
      const isMissing = isWanted(record) && !kitchen.getStatus(db, record.kitchenOrderId)
      if (!isMissing && !isBehind(db, record)) continue
      db.transaction(tx => {
        remakeOrder(tx, record)
        keepPolled(tx, orderOf(record), record.kitchenOrderId, record.saleId)
      })
      await setImmediate()
    }
}

const isWanted = (record: OnlineOrderMapping): boolean =>
  OPEN_STATUSES.includes(record.posStatus) || awaitsSale(record)

function isBehind(db: Db, record: OnlineOrderMapping): boolean {
  const row = findDelivered(db, POLLED, record.onlineOrderId)
  return row ? isSettled(orderOf(record)) && !isSettled(orderIn(row)) : isWanted(record)
}

const awaitsSale = ({ paymentStatus, saleLinked, posStatus }: OnlineOrderMapping): boolean =>
  paymentStatus === 'paid' && !saleLinked && posStatus !== 'cancelled'

const isSettled = ({ paymentStatus, status }: NormalizedOnlineOrder): boolean =>
  paymentStatus === 'paid' || status === 'cancelled'
