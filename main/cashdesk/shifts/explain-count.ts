import { and, gte, isNull, ne, or, sql } from 'drizzle-orm'
import { insertRow, prepared, preparedSql, type Slot, type Tx } from '#main/runtime/index.ts'
import { countedCash, shifts } from '../tables.ts'
import { closestChoice } from './closest-choice.ts'
import { type Count, explainDifference, type UncountedCash, uncountedCash } from './counted-cash.ts'

/** Of more, some would make up nearly any difference. */
const MOST_PAYMENTS = 12

const selectOtherDrawer = prepared((db, shiftId: Slot<string>, openedAt: Slot<string>) =>
  db
    .select({ id: shifts.id })
    .from(shifts)
    .where(and(ne(shifts.id, shiftId), or(isNull(shifts.closedAt), gte(shifts.closedAt, openedAt))))
    .limit(1),
)

/** Payments in and out, unsorted: so the limit spares a shift that was open for months from reading thousands. */
const selectPayments = preparedSql(
  (from: Slot<string>, until: Slot<string>, limit: Slot<number>) => sql<UncountedCash>`
    SELECT "documentId", "cents" FROM (${uncountedCash(from, until, sql`FALSE`)})
    UNION ALL
    SELECT "documentId", -"cents" FROM (${uncountedCash(from, until, sql`TRUE`)})
    LIMIT ${limit}`,
)

/**
 * Explains the difference of a shift that ends. If no other drawer was open meanwhile, the cash of each payment lies whole
 * in this one or not at all, so what the closest choice leaves is a loss or a find.
 */
export function explainCount(tx: Tx, count: Count): void {
  const { id: shiftId, openedAt, closedAt, differenceCents } = count
  if (differenceCents === 0) return
  const payments = selectOtherDrawer.get(tx, shiftId, openedAt)
    ? undefined
    : selectPayments.all(tx, openedAt, closedAt, MOST_PAYMENTS + 1)
  if (!payments || payments.length > MOST_PAYMENTS) explainDifference(tx, count)
  else
    for (const { documentId, cents } of closestChoice(payments, differenceCents))
      insertRow(tx, countedCash, { shiftId, documentId, amountCents: cents })
}
