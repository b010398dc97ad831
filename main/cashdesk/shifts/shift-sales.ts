import { and, eq, sql } from 'drizzle-orm'
import { changedRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import { appliedTenderCents, documentSign } from '../applied-tender.ts'

const cashKept = sql`(
  SELECT sum(${appliedTenderCents}) FROM ${payments}
  WHERE ${payments.saleId} = ${sales.id} AND ${payments.method} = 'cash')`

const selectMetrics = prepared((db, shiftId: Slot<string>) =>
  db
    .select({
      salesCount: sql<number>`ifnull(sum(${documentSign}), 0)`,
      salesTotalCents: sql<number>`ifnull(sum(${documentSign} * ${sales.totalCents}), 0)`,
      cashSalesCents: sql<number>`ifnull(sum(${documentSign} * ${cashKept}), 0)`,
    })
    .from(sales)
    // the plus keeps SQLite off the index by status, which holds nearly every sale of the shop
    .where(and(eq(sales.shiftId, shiftId), sql`+${sales.status} = 'completed'`)),
)

/** What the completed sales and debit notes of a shift come to, less its returns. */
export const computeShiftSalesMetrics = (db: Reader, shiftId: string) =>
  changedRow(selectMetrics.get(db, shiftId))
