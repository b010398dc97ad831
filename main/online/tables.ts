import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, recordKeys, updatedAt } from '#main/runtime/index.ts'

// A namespace names one connection to the ordering platform: server, restaurant, branch and device.

/** One row for each namespace. */
export const onlineOrderSyncStates = sqliteTable('OnlineOrderSyncState', {
  ...recordKeys(),
  namespace: text().notNull(),
  serverUrl: text().notNull(),
  deviceId: text().notNull(),
  tenantId: text().notNull(),
  branchId: text().notNull(),
  /** The highest `eventSeq` that is stored. */
  cursor: integer().notNull().default(0),
  lastSyncedAt: text(),
  lastError: text(),
  attemptCount: integer().notNull().default(0),
})

/** Each online order as it was last delivered. */
export const onlineOrderInbox = sqliteTable('OnlineOrderInbox', {
  ...recordKeys(),
  namespace: text().notNull(),
  orderId: text().notNull(),
  tenantId: text().notNull(),
  branchId: text().notNull(),
  deviceId: text().notNull(),
  /** The platform's number of the last event applied. */
  eventSeq: integer().notNull(),
  payloadJson: text().notNull(),
  kitchenOrderId: text().notNull(),
  saleId: text(),
  remoteStatus: text().notNull(),
  paymentStatus: text().notNull(),
  /** The device that holds the claim on the order. */
  processingDeviceId: text(),
  claimToken: text(),
  state: text().$type<'RECEIVED' | 'CLAIMED' | 'OBSERVER' | 'LINKED' | 'REVIEW'>().notNull(),
  error: text(),
  receivedAt: createdAt(),
  /** Of the last event or claim: linking a sale or noting an error leaves it. */
  updatedAt: createdAt(),
})

/** The receipt of each stored event. */
export const onlineOrderDeliveryAcks = sqliteTable('OnlineOrderDeliveryAck', {
  ...recordKeys(),
  namespace: text().notNull(),
  eventId: text().notNull(),
  /** The platform's number of the event, "seq" on the wire. Our own `seq` is the order of insertion. */
  eventSeq: integer().notNull(),
  /** Null until the platform has confirmed the receipt. */
  acknowledgedAt: text(),
})

/** Events for the platform. The triggers "OnlineOrder_sale_…" add one when the sale of an order is completed. */
export const onlineOrderOutbox = sqliteTable('OnlineOrderOutbox', {
  ...recordKeys(),
  eventId: text().notNull(),
  namespace: text().notNull(),
  orderId: text().notNull(),
  kind: text().notNull(),
  payloadJson: text().notNull(),
  status: text().$type<'PENDING' | 'SENDING' | 'SYNCED' | 'FAILED'>().notNull().default('PENDING'),
  attemptCount: integer().notNull().default(0),
  nextRetryAt: createdAt(),
  lastAttemptAt: text(),
  error: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})
