import { setImmediate } from 'node:timers/promises'
import { and, eq, gt, lte, sql } from 'drizzle-orm'
import { mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import { appliedTenderCents, documentSign } from '../applied-tender.ts'
import { handedOverCash } from './handed-over-cash.ts'

/** About 10 ms of summing. */
export const SALES_AT_ONCE = 8000

/** The cash of a document that stayed in the drawer, or left it for a return. */
export const cashKept = sql`(
  SELECT sum(${appliedTenderCents}) FROM ${payments}
  WHERE ${payments.saleId} = ${sales.id} AND ${payments.method} = 'cash')`

const selectMetrics = prepared((db, shiftId: Slot<string>, afterSeq: Slot<number>, lastSeq: Slot<number>) =>
  db
    .select({
      salesCount: sql<number>`ifnull(sum(${documentSign}), 0)`,
      salesTotalCents: sql<number>`ifnull(sum(${documentSign} * ${sales.totalCents}), 0)`,
      cashSalesCents: sql<number>`ifnull(sum(${documentSign} * ${cashKept}), 0)`,
    })
    .from(sales)
    .where(
      and(
        eq(sales.shiftId, shiftId),
        gt(sales.seq, afterSeq),
        lte(sales.seq, lastSeq),
        // the plus keeps SQLite off the index by status, which holds nearly every sale of the shop
        sql`+${sales.status} = 'completed'`,
      ),
    ),
)

const selectSliceEnd = prepared((db, shiftId: Slot<string>, afterSeq: Slot<number>) =>
  db
    .select({ seq: sales.seq })
    .from(sales)
    .where(and(eq(sales.shiftId, shiftId), gt(sales.seq, afterSeq)))
    .orderBy(sales.seq)
    .limit(1)
    .offset(SALES_AT_ONCE - 1),
)

type Metrics = ReturnType<typeof selectMetrics.all>[number]

const metricsOfSlice = (db: Reader, shiftId: string, afterSeq = 0, lastSeq = Number.MAX_SAFE_INTEGER) =>
  mustExist(selectMetrics.get(db, shiftId, afterSeq, lastSeq))

const plus = (one: Metrics, other: Metrics): Metrics => ({
  salesCount: one.salesCount + other.salesCount,
  salesTotalCents: one.salesTotalCents + other.salesTotalCents,
  cashSalesCents: one.cashSalesCents + other.cashSalesCents,
})

/**
 * What the completed sales and debit notes of a shift come to, less its returns, and with what was handed over for cash and
 * has no sale yet.
 */
export const computeShiftSalesMetrics = (db: Reader, shiftId: string): Metrics =>
  plus(metricsOfSlice(db, shiftId), handedOverCash(db, shiftId))

/** The same in slices, for display: the register asks often, and some shops leave a shift open for months. */
export async function liveShiftSalesMetrics(db: Reader, shiftId: string) {
  let sum: Metrics = { salesCount: 0, salesTotalCents: 0, cashSalesCents: 0 }
  for (let afterSeq = 0; ; await setImmediate()) {
    const lastSeq = selectSliceEnd.get(db, shiftId, afterSeq)?.seq
    sum = plus(sum, metricsOfSlice(db, shiftId, afterSeq, lastSeq))
    if (lastSeq === undefined) return plus(sum, handedOverCash(db, shiftId))
    afterSeq = lastSeq
  }
}
