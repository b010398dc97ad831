/*
 * Keeps a receipt for each stored event until its confirmation is noted. Writing a receipt also
 * moves the reading position, within the caller's transaction, so neither can be kept without the
 * other. Receipts without a confirmation time are then read in batches, and those named by their
 * event ids are marked.
 */
import { and, eq, gt, sql } from 'drizzle-orm'
import { type Db, isoNow, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { onlineOrderDeliveryAcks } from '../tables.ts'
import type { DeliveryScope } from './delivery-scope.ts'
import { advancePosition } from './read-position.ts'

export const MAX_RECEIPTS = 200

export interface Receipt {
  readonly eventId: string
  readonly seq: number
}

/**
 * An event that comes again keeps its first receipt, along with any confirmation noted there.
 */
const insertReceipt = prepared(
  (tx: Tx, namespace: Slot<string>, eventId: Slot<string>, eventSeq: Slot<number>) =>
    tx.insert(onlineOrderDeliveryAcks).values({ namespace, eventId, eventSeq }).onConflictDoNothing(),
)

/** Notes an event as stored, in the transaction that stores it. */
export function writeReceipt(tx: Tx, scope: DeliveryScope, { eventId, seq }: Receipt): void {
  insertReceipt.run(tx, scope.namespace, eventId, seq)
  advancePosition(tx, scope, seq)
}

const { namespace, eventId, eventSeq, acknowledgedAt } = onlineOrderDeliveryAcks

/**
 * Sorted by seq, so that the last seq of a full batch can serve as `after` for the next.
 */
const selectUnconfirmed = prepared((db, owner: Slot<string>, after: Slot<number>) =>
  db
    .select({ eventId, seq: eventSeq })
    .from(onlineOrderDeliveryAcks)
    .where(and(eq(namespace, owner), gt(eventSeq, after), sql`${acknowledgedAt} IS NULL`))
    .orderBy(eventSeq)
    .limit(MAX_RECEIPTS),
)

export const unconfirmedReceipts = (db: Db, scope: DeliveryScope, after: number): Receipt[] =>
  selectUnconfirmed.all(db, scope.namespace, after)

const confirm = prepared((tx: Tx, at: Slot<string>, owner: Slot<string>, event: Slot<string>) =>
  tx
    .update(onlineOrderDeliveryAcks)
    .set({ acknowledgedAt: at })
    .where(and(eq(namespace, owner), eq(eventId, event))),
)

export const confirmReceipts = (db: Db, scope: DeliveryScope, eventIds: readonly string[]): void =>
  db.transaction(tx => {
    // An id without a receipt in this connection updates nothing, and a repeated one just gets a
    // later time.
    for (const id of eventIds) confirm.run(tx, isoNow(), scope.namespace, id)
  })
