import { and, eq, notExists, sql } from 'drizzle-orm'
import { IS_UNSOLD, onlineOrderHandOvers } from '#main/online/tables.ts'
import { mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'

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
        IS_UNSOLD,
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
