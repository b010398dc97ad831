import { and, eq, gt, lte, notInArray } from 'drizzle-orm'
import type { SyncFailure } from '#contract/online.ts'
import { type Db, isoNow, nowMs, prepared, type Reader, type Slot, updateRow } from '#main/runtime/index.ts'
import { onlineOrderHeldEvents } from '../tables.ts'
import type { OfferedEvent } from './delivery-event.ts'
import type { DeliveryScope } from './delivery-scope.ts'
import { advancePosition } from './read-position.ts'

// An event that can't be stored keeps none behind it waiting. It gets no receipt and is asked for again now and then.

const ASK_AGAIN_AFTER_MS = 5 * 60_000
const MAX_SHOWN = 20

const { namespace, eventSeq, orderId, error, askedAt } = onlineOrderHeldEvents

export const holdEvent = (db: Db, scope: DeliveryScope, event: OfferedEvent, code: string): void =>
  db.transaction(tx => {
    const now = { orderId: event.orderId ?? null, error: code, askedAt: isoNow() }
    tx.insert(onlineOrderHeldEvents)
      .values({ namespace: scope.namespace, eventSeq: event.position, ...now })
      .onConflictDoUpdate({ target: [namespace, eventSeq], set: now })
      .run()
    advancePosition(tx, scope, event.seq ?? 0)
  })

const selectHeld = prepared((db, owner: Slot<string>, position: Slot<number>) =>
  db
    .select({ eventSeq })
    .from(onlineOrderHeldEvents)
    .where(and(eq(namespace, owner), eq(eventSeq, position))),
)
export const isHeld = (db: Reader, scope: DeliveryScope, { position }: OfferedEvent): boolean =>
  selectHeld.get(db, scope.namespace, position) !== undefined

const selectNext = prepared((db, owner: Slot<string>, askedUntil: Slot<string>) =>
  db
    .select({ id: onlineOrderHeldEvents.id, eventSeq })
    .from(onlineOrderHeldEvents)
    .where(and(eq(namespace, owner), lte(askedAt, askedUntil)))
    .orderBy(askedAt, eventSeq)
    .limit(1),
)

/** The number of the event to ask for again, if it is time to. If that fails, the next ones come first. */
export function takeTurn(db: Db, scope: DeliveryScope, { forced }: { forced: boolean }): number | undefined {
  const askedUntil = new Date(nowMs() - (forced ? 0 : ASK_AGAIN_AFTER_MS)).toISOString()
  const next = selectNext.get(db, scope.namespace, askedUntil)
  if (next) db.transaction(tx => updateRow(tx, onlineOrderHeldEvents, next.id, { askedAt: isoNow() }))
  return next?.eventSeq
}

/** Lets go of the events in a range that was offered again, but for those that are still faulty. */
export const releaseHeld = (
  db: Db,
  scope: DeliveryScope,
  { after, upTo }: { after: number; upTo: number },
  stillHeld: readonly number[],
): void =>
  db.transaction(tx => {
    const isInRange = and(gt(eventSeq, after), lte(eventSeq, upTo), notInArray(eventSeq, [...stillHeld]))
    tx.delete(onlineOrderHeldEvents)
      .where(and(eq(namespace, scope.namespace), isInRange))
      .run()
    advancePosition(tx, scope, 0)
  })

const selectLowest = prepared((db, owner: Slot<string>) =>
  db
    .select({ orderId, eventSeq, error })
    .from(onlineOrderHeldEvents)
    .where(eq(namespace, owner))
    .orderBy(eventSeq)
    .limit(MAX_SHOWN),
)
export const heldFailures = (db: Reader, scope: DeliveryScope): SyncFailure[] =>
  selectLowest
    .all(db, scope.namespace)
    .map(held => ({ orderId: held.orderId ?? `#${held.eventSeq}`, error: held.error }))
