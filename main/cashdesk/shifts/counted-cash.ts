import { type SQL, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import { onlineOrderHandOvers as handOvers, IS_CASH_HERE } from '#main/online/tables.ts'
import { supplierPayments } from '#main/procurement/tables.ts'
import { insertRow, preparedSql, type Slot, type Tx } from '#main/runtime/index.ts'
import { customerPayments, sales } from '#main/sales/tables.ts'
import { cashTransactions, countedCash, type shifts } from '../tables.ts'
import { cashKept } from './shift-sales.ts'

export interface UncountedCash {
  readonly documentId: string
  readonly cents: number
}

type Payments = typeof customerPayments | typeof supplierPayments

const countedOf = ({ id }: typeof sales | typeof cashTransactions | typeof handOvers | Payments) => sql`(
  SELECT ifnull(sum(abs(${countedCash.amountCents})), 0) FROM ${countedCash}
  WHERE ${countedCash.documentId} = ${id})`

const paidInCash = (table: Payments, from: Slot<string>, until: Slot<string>) => sql`
  SELECT ${table.id} AS "documentId", ${table.createdAt} AS "at",
    ${table.amountCents} - ${countedOf(table)} AS "cents"
  FROM ${table} WHERE ${table.method} = 'cash' AND ${table.createdAt} BETWEEN ${from} AND ${until} AND "cents" > 0`

const isTakenOut = sql`iif(${cashTransactions.kind} = 'adjustment', ${cashTransactions.amountCents} < 0,
  ${cashTransactions.kind} IN ('withdrawal', 'expense'))`

/** The cash of a time that no shift expects and no count has explained: what came in, or what went out. */
export const uncountedCash = (from: Slot<string>, until: Slot<string>, isOut: SQL<boolean>) => sql`
  ${paidInCash(customerPayments, from, until)} AND NOT ${isOut}
  UNION ALL
  ${paidInCash(supplierPayments, from, until)} AND ${isOut}
  UNION ALL
  SELECT ${cashTransactions.id}, ${cashTransactions.createdAt},
    abs(${cashTransactions.amountCents}) - ${countedOf(cashTransactions)} AS "cents"
  FROM ${cashTransactions}
  WHERE ${cashTransactions.createdAt} BETWEEN ${from} AND ${until} AND ${isTakenOut} = ${isOut} AND "cents" > 0
  UNION ALL
  SELECT ${sales.id}, ${sales.completedAt}, ifnull(${cashKept}, 0) - ${countedOf(sales)} AS "cents"
  FROM ${sales} INDEXED BY "Sale_without_shift_idx"
  WHERE ${sales.status} = 'completed' AND ${sales.shiftId} IS NULL
    AND ${sales.completedAt} BETWEEN ${from} AND ${until}
    AND (${sales.kind} = 'return') = ${isOut} AND "cents" > 0
    AND NOT EXISTS (
      SELECT 1 FROM ${handOvers} WHERE ${handOvers.orderId} = ${sales.platformOrderId} AND ${IS_CASH_HERE})
  UNION ALL
  SELECT ${handOvers.id}, ${handOvers.handedOverAt}, ${handOvers.amountCents} - ${countedOf(handOvers)} AS "cents"
  FROM ${handOvers} INDEXED BY "OnlineOrderHandOver_without_shift_idx"
  WHERE ${handOvers.shiftId} IS NULL AND ${IS_CASH_HERE}
    AND ${handOvers.handedOverAt} BETWEEN ${from} AND ${until} AND NOT ${isOut} AND "cents" > 0`

const selectUncounted = preparedSql(
  (from: Slot<string>, until: Slot<string>, isOut: Slot<boolean>) =>
    sql<UncountedCash>`${uncountedCash(from, until, isOut)} ORDER BY "at"`,
)

export type Count = Pick<typeof shifts.$inferSelect, 'id' | 'openedAt'> & {
  readonly closedAt: string
  readonly differenceCents: number
}

/**
 * Explains what a drawer is over with cash that came in while it was open, and what it is short with cash that went out.
 * The rest stays for the drawers that are still open. One that was opened later can't have the oldest, so that goes first.
 */
export function explainDifference(tx: Tx, { id: shiftId, openedAt, closedAt, differenceCents }: Count): void {
  if (differenceCents === 0) return
  const isShort = differenceCents < 0
  let left = Math.abs(differenceCents)
  // a payment far above what is missing was made from the safe, unless the drawer had taken in as much
  const cameIn = isShort ? selectUncounted.all(tx, openedAt, closedAt, false) : []
  const mostPaid = isShort ? 2 * left + sumOf(cameIn, ({ cents }) => cents) : Infinity
  for (const cash of selectUncounted.all(tx, openedAt, closedAt, isShort)) {
    if (cash.cents > mostPaid) continue
    const cents = Math.min(left, cash.cents)
    insertRow(tx, countedCash, {
      shiftId,
      documentId: cash.documentId,
      amountCents: isShort ? -cents : cents,
    })
    left -= cents
    if (left === 0) return
  }
}
