import { setImmediate } from 'node:timers/promises'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { kitchenOrderAdapter as kitchen, OPEN_STATUSES } from '#main/restaurant/index.ts'
import { type Db, inSlices, isoNow, type Tx } from '#main/runtime/index.ts'
import { restoredAt } from '#main/settings/index.ts'
import { noteChange } from '../changes/note-change.ts'
import { findDelivered, orderIn, updateDelivered } from '../delivery/delivered-orders.ts'
import { endOutdatedTicket } from '../delivery/outdated-ticket.ts'
import { remakeOrder } from './kitchen-order.ts'
import { isClosed } from './note-closed.ts'
import { isUnchanged, orderOf } from './order-record.ts'
import { keepPolled, newestOfKitchenOrder, POLLED } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/**
 * After a start the database may be older than the records, as after a restore, be another business's, or hold no polled
 * orders yet. The platform tells nothing more of an order that doesn't change.
 */
export async function adoptRecords({ db, store }: PollingParts, signal?: AbortSignal): Promise<void> {
  const restored = restoredAt(db) ?? ''
  for await (const records of inSlices(store.listMappings().reverse(), 50))
    for (const record of records) {
      signal?.throwIfAborted()
      const { onlineOrderId, kitchenOrderId, saleId, saleLinked, updatedAt } = record
      const isMissing = isWanted(record, restored) && !kitchen.getStatus(db, kitchenOrderId)
      // staff had its money, and the restore has taken the sale
      const isCollected =
        saleLinked && saleId === null && updatedAt < restored && !isClosed(db, onlineOrderId)
      if (!isMissing && !isCollected && !isBehind(db, record, restored)) continue
      db.transaction(tx => {
        remakeOrder(tx, record)
        noteChangesSince(tx, record)
        keepPolled(tx, orderOf(record), kitchenOrderId, saleId)
        if (isCollected) updateDelivered(tx, onlineOrderId, { paidElsewhereAt: isoNow() })
      })
      await setImmediate()
    }
}

/** Somebody has still to make, sell or collect it. After a restore, only its record may know that it was served unpaid. */
const isWanted = (record: OnlineOrderMapping, restored: string): boolean => {
  const { posStatus, paymentStatus, saleLinked, receivedAt } = record
  if (OPEN_STATUSES.includes(posStatus)) return true
  return !saleLinked && posStatus !== 'cancelled' && (paymentStatus === 'paid' || receivedAt < restored)
}

/** The record has later news than the database. */
function isBehind(db: Db, record: OnlineOrderMapping, restored: string): boolean {
  const polled = findDelivered(db, POLLED, record.onlineOrderId)
  if (!polled) return isWanted(record, restored)
  const newest = newestOfKitchenOrder(db, polled.kitchenOrderId) ?? polled
  // durable delivery has gone on with the order, and only staff's moves have touched its record since
  if (newest.namespace !== POLLED.namespace && newest.updatedAt >= restored) return false
  return newest.updatedAt < record.updatedAt && !isUnchanged(record, orderIn(polled))
}

/** What the customer has changed since the backup. If the kitchen had finished the order, it has made that too. */
function noteChangesSince(tx: Tx, record: OnlineOrderMapping): void {
  const { kitchenOrderId, posStatus, updatedAt } = record
  const status = kitchen.getStatus(tx, kitchenOrderId)
  endOutdatedTicket(tx, orderOf(record))
  noteChange(tx, orderOf(record))
  const comesBack = kitchen.getStatus(tx, kitchenOrderId) !== status
  if (status && comesBack && !OPEN_STATUSES.includes(posStatus))
    kitchen.setStatus(tx, kitchenOrderId, status, updatedAt)
}
