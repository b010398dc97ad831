/*
 * Moves a connection's reading position in its sync state row and works out the cursor with it.
 * One update does both, so the two can't drift apart as long as every change of the held events
 * goes through it.
 */
import { eq, sql } from 'drizzle-orm'
import { isoNow, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { onlineOrderHeldEvents, onlineOrderSyncStates } from '../tables.ts'
import type { DeliveryScope } from './delivery-scope.ts'

const advance = prepared((tx: Tx, namespace: Slot<string>, seq: Slot<number>, lastSyncedAt: Slot<string>) => {
  const { readUpTo, namespace: owner } = onlineOrderSyncStates
  // A lower seq, as from a repeated event, leaves the position where it was.
  const read = sql`max(${readUpTo}, ${seq})`
  // With 12 read and 9 the lowest held, the cursor is 8; with none held, min gives null and it is
  // 12.
  const lowestHeld = tx
    .select({ lowest: sql`min(${onlineOrderHeldEvents.eventSeq})` })
    .from(onlineOrderHeldEvents)
    .where(eq(onlineOrderHeldEvents.namespace, namespace))
  return tx
    .update(onlineOrderSyncStates)
    .set({ readUpTo: read, cursor: sql`coalesce((${lowestHeld}) - 1, ${read})`, lastSyncedAt })
    .where(eq(owner, namespace))
})

/** Reading goes on behind this event. Each change of the held events calls it too, for the cursor's sake. */
export const advancePosition = (tx: Tx, { namespace }: DeliveryScope, seq: number): void =>
  void advance.run(tx, namespace, seq, isoNow())
