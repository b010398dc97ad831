import { inSlices, isoNow, type Reader } from '#main/runtime/index.ts'
import { findSaleOfOrder } from '#main/sales/index.ts'
import { findDelivered } from '../delivery/delivered-orders.ts'
import { POLLED } from './polled-orders.ts'
import type { PollingParts } from './polling-parts.ts'

/** The records outlast a restore, so they keep which orders staff have collected, or closed without a sale. */
export async function noteClosed({ db, store }: PollingParts, signal?: AbortSignal): Promise<void> {
  for await (const records of inSlices(store.listMappings(), 50)) {
    signal?.throwIfAborted()
    for (const { onlineOrderId } of records) {
      const record = store.findMapping(onlineOrderId) // staff may have moved the order meanwhile
      if (record && !record.saleLinked && record.posStatus !== 'cancelled' && isClosed(db, onlineOrderId))
        store.upsertMapping({ ...record, saleLinked: true, updatedAt: isoNow() })
    }
  }
}

/** Nobody has to collect it any more. */
export function isClosed(db: Reader, onlineOrderId: string): boolean {
  if (findSaleOfOrder(db, onlineOrderId)?.status === 'completed') return true
  const order = findDelivered(db, POLLED, onlineOrderId)
  return order !== undefined && (order.paidElsewhereAt !== null || order.remoteStatus === 'cancelled')
}
