import { and, eq, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { IS_CASH_HERE, IS_UNSOLD, onlineOrderHandOvers } from '#main/online/tables.ts'
import { prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'

/** Hears in the same transaction that staff have handed an order over. */
export type NoteHandOver = (tx: Tx, orderId: string, actor: AuthenticatedUser) => void

const { amountCents, kitchenOrderId, status } = onlineOrderHandOvers

/** The hand-overs whose cash has no invoice yet, for a FROM. */
export const UNSOLD_HAND_OVERS = sql`
  ${onlineOrderHandOvers} INDEXED BY "OnlineOrderHandOver_unsold_idx" WHERE ${IS_UNSOLD}`

const selectHandOver = prepared((db, orderId: Slot<string>) =>
  db
    .select({ amountCents, status })
    .from(onlineOrderHandOvers)
    .where(and(eq(kitchenOrderId, orderId), IS_CASH_HERE)),
)

/** What staff have taken in cash for an order: `isSold` once that has its invoice. Undefined if they have taken none. */
export function cashTaken(db: Reader, orderId: string): { cents: number; isSold: boolean } | undefined {
  const handOver = selectHandOver.get(db, orderId)
  return handOver && { cents: handOver.amountCents, isSold: handOver.status === 'sold' }
}
