import { sql } from 'drizzle-orm'
import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { InboxState, OnlineOrderMapping, OnlineStatus } from '#contract/online.ts'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

// A namespace names one connection to the ordering platform: server, restaurant, branch and device.

/** One row for each namespace. */
export const onlineOrderSyncStates = sqliteTable('OnlineOrderSyncState', {
  ...recordKeys(),
  namespace: text().notNull(),
  serverUrl: text().notNull(),
  deviceId: text().notNull(),
  tenantId: text().notNull(),
  branchId: text().notNull(),
  /** All events up to this one are stored. */
  cursor: integer().notNull().default(0),
  /** The last event that was read. Between the two, some are held. */
  readUpTo: integer().notNull().default(0),
  /** The connection in use: one row at most. */
  isCurrent: flag().notNull().default(false),
  /** When it last came into use after another way; null if that was before it was noted. */
  startedAt: text(),
  lastSyncedAt: text(),
  lastError: text(),
  attemptCount: integer().notNull().default(0),
})

/** Each online order as it was last delivered. */
export const onlineOrderInbox = sqliteTable('OnlineOrderInbox', {
  ...recordKeys(),
  namespace: text().notNull(),
  orderId: text().notNull(),
  kind: text().$type<OnlineOrderMapping['kind']>().notNull().default('dine-in'),
  tenantId: text().notNull(),
  branchId: text().notNull(),
  deviceId: text().notNull(),
  /** The platform's number of the last event applied. */
  eventSeq: integer().notNull(),
  payloadJson: text().notNull(),
  kitchenOrderId: text().notNull(),
  saleId: text(),
  /** As the platform says, but "completed" for an order that was served before it was cancelled: that is still due. */
  remoteStatus: text().$type<OnlineStatus>().notNull(),
  paymentStatus: text().notNull(),
  /** The device that holds the claim on the order. */
  processingDeviceId: text(),
  claimToken: text(),
  state: text().$type<InboxState>().notNull(),
  error: text(),
  /** When its sale was last tried; null until then. */
  triedAt: text(),
  receivedAt: createdAt(),
  /** Of the last event or claim: linking a sale or noting an error leaves it. */
  updatedAt: createdAt(),
  /** The lines with which its ticket was opened, as `TicketLine`s. */
  ticketJson: text(),
  /** Staff were paid for it in another way, so it gets no sale. */
  paidElsewhereAt: text(),
  /** The customer had it before the connection began, so its cash isn't collected by itself. */
  handedOverBefore: flag().notNull().default(false),
  /** How a person has said that its money counts. */
  countsAs: text().$type<'cash' | 'card'>(),
})

/**
 * What has changed in an order that the kitchen had begun, or that had its invoice already. A further change replaces the
 * row, so that its id names what somebody has seen.
 */
export const onlineOrderChanges = sqliteTable('OnlineOrderChange', {
  ...recordKeys(),
  orderId: text().notNull(),
  kitchenOrderId: text().notNull(),
  /** As `ChangedItem`s. */
  toMakeJson: text().notNull(),
  /** When the kitchen, which had finished the order, got it back for what was added. */
  backSince: text(),
  /** What the invoice no longer fits, as `Unsettled`; null once somebody has dealt with it. */
  unsettledJson: text(),
})

/**
 * An order that staff have handed over for cash, as it was then. It is judged by this, and no longer by what the platform
 * says: that is a change after the invoice, even while the sale still waits for its claim.
 */
export const onlineOrderHandOvers = sqliteTable('OnlineOrderHandOver', {
  ...recordKeys(),
  orderId: text().notNull(),
  kitchenOrderId: text().notNull(),
  /** The whole order, as the inbox held it. */
  orderJson: text().notNull(),
  /** What its card asked for. */
  amountCents: integer().notNull(),
  /** The shift that has the cash; null where nobody can tell. */
  shiftId: text(),
  userId: text(),
  handedOverAt: text().notNull(),
  /**
   * "at register": a cashier takes the money. "waiting" for its sale, then "sold". "other device": that one has the order,
   * and the cash is still here. "ended": no cash is expected for it any more.
   */
  status: text().$type<'at register' | 'waiting' | 'sold' | 'other device' | 'ended'>().notNull(),
})

/** Staff have taken the cash of the hand-over, and it is still here. */
export const IS_CASH_HERE = sql`${onlineOrderHandOvers.status} IN ('waiting', 'sold', 'other device')`

/** Its cash is here, and has no invoice. The condition is that of the index. */
export const IS_UNSOLD = sql`${onlineOrderHandOvers.status} IN ('waiting', 'other device')`

/** The platform's payment methods that count as paid by card, since a person has said so of an order. */
export const onlinePaymentMethods = sqliteTable('OnlinePaymentMethod', {
  ...recordKeys(),
  /** As `methodKey` writes it. */
  method: text().notNull(),
  countsAs: text().$type<'card'>().notNull(),
})

/** Events that can't be stored as they are. They get no receipt, so the platform goes on offering them. */
export const onlineOrderHeldEvents = sqliteTable('OnlineOrderHeldEvent', {
  ...recordKeys(),
  namespace: text().notNull(),
  eventSeq: integer().notNull(),
  orderId: text(),
  /** A code. */
  error: text().notNull(),
  /** When it was last offered. */
  askedAt: createdAt(),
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
