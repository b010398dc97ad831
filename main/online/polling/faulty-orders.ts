import { createHash } from 'node:crypto'
import { and, eq, lte } from 'drizzle-orm'
import { type Db, nowMs, prepared, type Slot } from '#main/runtime/index.ts'
import type { OfferedEvent } from '../delivery/delivery-event.ts'
import { holdEvent, isHeld, releaseHeld } from '../delivery/held-events.ts'
import { onlineOrderHeldEvents } from '../tables.ts'
import { POLLED } from './polled-orders.ts'

// A polled order that can't be taken in is listed as an event is that can't be stored: until it comes right.

/** Nobody corrects an order that is long over. */
const LISTED_FOR_MS = 7 * 24 * 3_600_000

export function listFaulty(db: Db, orderId: string): void {
  const event = eventOf(orderId)
  if (!isHeld(db, POLLED, event)) holdEvent(db, POLLED, event, 'ONLINE_ORDER_VALIDATION')
}

export function unlistFaulty(db: Db, orderId: string): void {
  const event = eventOf(orderId)
  if (isHeld(db, POLLED, event)) release(db, event.position)
}

const { namespace, eventSeq, askedAt } = onlineOrderHeldEvents

const selectListed = prepared((db, until: Slot<string>) =>
  db
    .select({ position: eventSeq })
    .from(onlineOrderHeldEvents)
    .where(and(eq(namespace, POLLED.namespace), lte(askedAt, until)))
    .limit(20),
)
export function unlistOldFaulty(db: Db): void {
  const until = new Date(nowMs() - LISTED_FOR_MS).toISOString()
  for (const { position } of selectListed.all(db, until)) release(db, position)
}

const release = (db: Db, position: number): void =>
  releaseHeld(db, POLLED, { after: position - 1, upTo: position }, [])

/** Events are told apart by their numbers, so each order gets one that follows from its id. */
function eventOf(orderId: string): OfferedEvent {
  const digest = createHash('sha256').update(orderId).digest('hex')
  const position = Number.parseInt(digest.slice(0, 12), 16)
  return { event: undefined, eventId: undefined, seq: undefined, orderId, position }
}
