/*
 * Works out what a shift's drawer was over or short once the uncounted cash noted for it is
 * considered. settleShiftDifference reads the shift's rows, has overOrShort find the documents
 * that explain the difference, and then deletes what is used up. The rows must therefore be read
 * before the deletion.
 */
import { eq, sql } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { shifts } from '#main/cashdesk/tables.ts'
import { findRow, mustExist, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { uncountedCash } from '../tables.ts'
import { overOrShort } from './over-or-short.ts'

const ofOthers = alias(uncountedCash, 'ofOthers')
const selectUncounted = prepared((db, shiftId: Slot<string>) => {
  const { documentId, kind, amountCents } = uncountedCash
  // True if the same document also has a row under another shift.
  const isShared = sql`EXISTS (SELECT 1 FROM ${uncountedCash} AS ${ofOthers}
    WHERE ${ofOthers.documentId} = ${documentId} AND ${ofOthers.shiftId} <> ${uncountedCash.shiftId})`
  return db
    .select({ documentId, kind, amountCents, isShared: isShared.mapWith(Boolean) })
    .from(uncountedCash)
    .where(eq(uncountedCash.shiftId, shiftId))
})
/**
 * The ids come as one JSON array, so one prepared statement serves any number of them. With an
 * empty array just the shift's own rows go.
 */
const deleteCash = prepared((tx: Tx, shiftId: Slot<string>, documentIds: Slot<string>) =>
  tx.delete(uncountedCash).where(
    sql`${uncountedCash.shiftId} = ${shiftId}
        OR ${uncountedCash.documentId} IN (SELECT "value" FROM json_each(${documentIds}))`,
  ),
)

/** What the shift's drawer was over or short. Cash that explains its difference explains no other one. */
export function settleShiftDifference(tx: Tx, shiftId: string): number {
  const { differenceCents } = mustExist(findRow(tx, shifts, shiftId))
  const { cents, explainedBy } = overOrShort(differenceCents ?? 0, selectUncounted.all(tx, shiftId))
  deleteCash.run(tx, shiftId, JSON.stringify(explainedBy.flat().map(({ documentId }) => documentId)))
  return cents
}
