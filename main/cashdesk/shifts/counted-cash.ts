import { sql } from 'drizzle-orm'
import { insertRow, preparedSql, type Slot, type Tx } from '#main/runtime/index.ts'
import { customerPayments, sales } from '#main/sales/tables.ts'
import { countedCash, type shifts } from '../tables.ts'
import { cashKept } from './shift-sales.ts'

interface UncountedCash {
  readonly documentId: string
  readonly at: string
  readonly cents: number
}

const countedOf = (documentId: typeof sales.id | typeof customerPayments.id) => sql`(
  SELECT ifnull(sum(abs(${countedCash.amountCents})), 0) FROM ${countedCash}
  WHERE ${countedCash.documentId} = ${documentId})`

/** The oldest cash of a time that no shift expects and no count has explained: what came in, or what went out. */
const selectUncounted = preparedSql(
  (from: Slot<string>, until: Slot<string>, isOut: Slot<boolean>) => sql<UncountedCash>`
    SELECT ${customerPayments.id} AS "documentId", ${customerPayments.createdAt} AS "at",
      ${customerPayments.amountCents} - ${countedOf(customerPayments.id)} AS "cents"
    FROM ${customerPayments} INDEXED BY "CustomerPayment_cash_idx"
    WHERE ${customerPayments.method} = 'cash' AND ${customerPayments.createdAt} BETWEEN ${from} AND ${until}
      AND NOT ${isOut} AND "cents" > 0
    UNION ALL
    SELECT ${sales.id}, ${sales.completedAt}, ifnull(${cashKept}, 0) - ${countedOf(sales.id)} AS "cents"
    FROM ${sales} INDEXED BY "Sale_without_shift_idx"
    WHERE ${sales.status} = 'completed' AND ${sales.shiftId} IS NULL
      AND ${sales.completedAt} BETWEEN ${from} AND ${until}
      AND (${sales.kind} = 'return') = ${isOut} AND "cents" > 0
    ORDER BY "at" LIMIT 1`,
)

type Count = Pick<typeof shifts.$inferSelect, 'id' | 'openedAt'> & {
  readonly closedAt: string
  readonly differenceCents: number
}

/**
 * Explains what a drawer is over with cash that came in while it was open, and what it is short with cash that went out.
 * The rest stays for the drawers that are still open. One that was opened later can't have the oldest, so that goes first.
 */
export function explainDifference(tx: Tx, { id: shiftId, openedAt, closedAt, differenceCents }: Count): void {
  const sign = Math.sign(differenceCents)
  let left = Math.abs(differenceCents)
  let from = openedAt
  while (left > 0) {
    const cash = selectUncounted.get(tx, from, closedAt, sign < 0)
    if (!cash) return
    const cents = Math.min(left, cash.cents)
    insertRow(tx, countedCash, { shiftId, documentId: cash.documentId, amountCents: sign * cents })
    left -= cents
    from = cash.at
  }
}
