/*
 * Translates between an online order as the platform gives it and the record that is kept of it
 * here, and tells whether the two differ. Both directions and the comparison pick their shared
 * fields in one place, so a field added there is stored, restored and compared alike. Status, ids
 * and times bear different names on the two sides and are handled by each function itself.
 */
import { isDeepStrictEqual } from 'node:util'
import type { OnlineOrderMapping, OnlineOrderNotes } from '#contract/online.ts'
import { isoNow } from '#main/runtime/index.ts'
import type { Arrival } from '../order/arrival.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'

/**
 * Stands in for absent notes on both sides of the comparison, so that an order without notes
 * equals one whose three notes are all null.
 */
const NO_NOTES: OnlineOrderNotes = { customerNote: null, customerMessage: null, internalNote: null }

/**
 * An empty `paymentMethod` is left out instead of copied: a strict deep comparison tells a missing
 * key from an undefined one, and null on one side against nothing on the other would pass for a
 * change.
 */
const contentOf = (order: OnlineOrderMapping | NormalizedOnlineOrder) => {
  const { orderNumber, kind, vehicleNumber, tableName, items, totalCents, paymentStatus } = order
  const { orderNotes, paymentMethod } = order
  return {
    ...{ orderNumber, kind, vehicleNumber, tableName, items, totalCents, paymentStatus },
    ...(orderNotes && { orderNotes }),
    ...(paymentMethod && { paymentMethod }),
  }
}

/** Whether the platform says nothing new about the order. */
export const isUnchanged = (record: OnlineOrderMapping, order: NormalizedOnlineOrder): boolean =>
  record.onlineStatus === order.status &&
  isDeepStrictEqual(
    { ...contentOf(record), orderNotes: record.orderNotes ?? NO_NOTES },
    { ...contentOf(order), orderNotes: order.orderNotes ?? NO_NOTES },
  )

/** The order as its record holds it. */
export const orderOf = (record: OnlineOrderMapping): NormalizedOnlineOrder => ({
  ...contentOf(record),
  orderId: record.onlineOrderId,
  status: record.onlineStatus,
  notes: record.orderNotes?.customerNote ?? null,
  createdAt: record.receivedAt,
  updatedAt: null,
  unconfirmed: false,
})

/** The order's record, with what is known of it here. */
export function toMapping(
  order: NormalizedOnlineOrder,
  kitchen: Pick<OnlineOrderMapping, 'kitchenOrderId' | 'posStatus'> & Arrival,
  known: OnlineOrderMapping | undefined,
): OnlineOrderMapping {
  // Read once, so a first record has the same `receivedAt` and `updatedAt`.
  const now = isoNow()
  // Later spreads win: `openedAt` and `placedBefore` of a known record replace whatever `kitchen`
  // brings for them.
  return {
    onlineOrderId: order.orderId,
    ...kitchen,
    ...contentOf(order),
    onlineStatus: order.status,
    ...(known && { openedAt: known.openedAt, placedBefore: known.placedBefore }),
    receivedAt: known?.receivedAt ?? now,
    updatedAt: now,
    saleId: known?.saleId ?? null,
    saleLinked: known?.saleLinked ?? false,
  }
}
