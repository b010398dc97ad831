import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { ShiftReportSummary } from '#contract/shifts.ts'
import { mustExist, prepared, type Reader } from '#main/runtime/index.ts'
import { shifts } from '../tables.ts'

const selectTotals = prepared(db =>
  db
    .select({
      openShiftCount: sql<number>`count(*) FILTER (WHERE ${shifts.status} = 'open')`,
      closedShiftCount: sql<number>`count(*) FILTER (WHERE ${shifts.status} = 'closed')`,
      totalSales: sql`total(${shifts.salesTotalCents})`.mapWith(fromCents),
      totalCashSales: sql`total(${shifts.cashSalesCents})`.mapWith(fromCents),
      totalDifference: sql`total(${shifts.differenceCents})`.mapWith(fromCents),
    })
    .from(shifts),
)

/** Over all time. The amounts are those stored at the end of each shift, so open shifts add nothing. */
export const shiftReport = (db: Reader): ShiftReportSummary => mustExist(selectTotals.get(db))
