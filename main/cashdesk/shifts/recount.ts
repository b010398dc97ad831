import { and, eq, notInArray, sql } from 'drizzle-orm'
import { onlineOrderHandOvers } from '#main/online/tables.ts'
import { findRow, insertRow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { countedCash, shifts } from '../tables.ts'
import { explainDifference } from './counted-cash.ts'

type HandOver = Pick<typeof onlineOrderHandOvers.$inferSelect, 'id' | 'shiftId' | 'amountCents'>

const selectExplained = prepared((db, shiftId: Slot<string>) =>
  db
    .select({ cents: sql<number>`ifnull(sum(${countedCash.amountCents}), 0)` })
    .from(countedCash)
    .where(eq(countedCash.shiftId, shiftId)),
)
const explainedCents = (db: Reader, shiftId: string): number => selectExplained.get(db, shiftId)?.cents ?? 0

/**
 * The cash of a hand-over was never taken. If its shift was counted with it, other cash explains only what the drawer is
 * over or short without it. With `ifShort`, the drawer may have had the cash until after its count: then it wasn't short.
 * Returns the shift, and by how much its unexplained difference changes.
 */
export function recountWithout(
  tx: Tx,
  { id, shiftId, amountCents }: HandOver,
  { ifShort = false } = {},
): { shiftId: string; cents: number } | undefined {
  const shift = shiftId === null ? undefined : findRow(tx, shifts, shiftId)
  if (!shift || shift.closedAt === null || shift.differenceCents === null) return undefined
  const before = explainedCents(tx, shift.id)
  const ownHandOvers = tx
    .select({ id: onlineOrderHandOvers.id })
    .from(onlineOrderHandOvers)
    .where(eq(onlineOrderHandOvers.shiftId, shift.id))
  tx.delete(countedCash)
    .where(and(eq(countedCash.shiftId, shift.id), notInArray(countedCash.documentId, ownHandOvers)))
    .run()
  const withIt = shift.differenceCents - explainedCents(tx, shift.id)
  const missing = ifShort ? Math.min(amountCents, Math.max(0, -withIt)) : amountCents
  insertRow(tx, countedCash, { shiftId: shift.id, documentId: id, amountCents: -missing })
  explainDifference(tx, { ...shift, closedAt: shift.closedAt, differenceCents: withIt + missing })
  return { shiftId: shift.id, cents: before - explainedCents(tx, shift.id) }
}
