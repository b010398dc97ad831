import { and, desc, eq, lt, notExists, sql } from 'drizzle-orm'
import { onlineOrderHandOvers } from '#main/online/tables.ts'
import {
  findRow,
  insertRow,
  mustExist,
  prepared,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { countedCash, shifts } from '../tables.ts'

const { amountCents, orderId, shiftId: ofShift, status } = onlineOrderHandOvers

/** An order that another device has is no sale here, but its cash is in this drawer. */
const ofOwnOrders = sql`FILTER (WHERE ${status} = 'waiting')`

const selectHandedOver = prepared((db, shiftId: Slot<string>) =>
  db
    .select({
      salesCount: sql<number>`count(*) ${ofOwnOrders}`,
      salesTotalCents: sql<number>`ifnull(sum(${amountCents}) ${ofOwnOrders}, 0)`,
      cashSalesCents: sql<number>`ifnull(sum(${amountCents}), 0)`,
    })
    .from(onlineOrderHandOvers)
    .where(
      and(
        eq(ofShift, shiftId),
        sql`${status} IN ('waiting', 'other device')`,
        // the sale is committed first, and counts by itself from then on
        notExists(
          db
            .select({ id: sales.id })
            .from(sales)
            .where(and(eq(sales.platformOrderId, orderId), sql`+${sales.status} = 'completed'`)),
        ),
      ),
    ),
)

/** What a shift has of online orders that were handed over for cash and have no sale yet. */
export const handedOverCash = (db: Reader, shiftId: string) => mustExist(selectHandedOver.get(db, shiftId))

type HandOver = Pick<typeof onlineOrderHandOvers.$inferSelect, 'id' | 'shiftId' | 'amountCents'>

const selectPaidOut = prepared((db, shiftId: Slot<string>) =>
  db
    .select()
    .from(countedCash)
    .where(and(eq(countedCash.shiftId, shiftId), lt(countedCash.amountCents, 0)))
    .orderBy(desc(countedCash.seq)),
)

/**
 * The cash of a hand-over was never taken. If its shift was counted with it, that explains what the drawer was short, and
 * other cash that had explained it is free for other drawers. Returns the shift, and by how much its difference changes.
 */
export function explainMissingCash(
  tx: Tx,
  { id, shiftId, amountCents }: HandOver,
): { shiftId: string; cents: number } | undefined {
  if (shiftId === null || findRow(tx, shifts, shiftId)?.status !== 'closed') return undefined
  let cents = amountCents
  for (const paidOut of selectPaidOut.all(tx, shiftId)) {
    const freed = Math.min(cents, -paidOut.amountCents)
    updateRow(tx, countedCash, paidOut.id, { amountCents: paidOut.amountCents + freed })
    cents -= freed
  }
  insertRow(tx, countedCash, { shiftId, documentId: id, amountCents: -amountCents })
  return { shiftId, cents }
}
