/*
 * Turns rows of shifts into the summaries that callers get, with names for the cashier and the
 * closer and amounts converted from cents. One joined query serves both the single shift and the
 * list, and one mapping shapes the result. Only the live reading sums the sales of an open shift;
 * the others show what is stored.
 */
import { and, desc, eq, getTableColumns } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import { fromCents } from '#common/decimal.ts'
import { notFound } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'
import type { SafeShiftSummary, ShiftListQuery, ShiftListResult } from '#contract/shifts.ts'
import { users } from '#main/access/tables.ts'
import {
  countRows,
  mustExist,
  prepared,
  type Reader,
  rowsOfPage,
  type Slot,
  type WholeAnswer,
} from '#main/runtime/index.ts'
import { closingAmount } from '../closing-amount.ts'
import { shifts } from '../tables.ts'
import { liveShiftSalesMetrics } from './shift-sales.ts'

/**
 * The users table is joined twice, so the second join needs a name of its own.
 */
const closers = alias(users, 'closer')

/**
 * The left join keeps shifts that nobody has closed yet; an inner one would drop them.
 */
const shiftsWithUsers = (db: Reader) =>
  db
    .select({
      ...getTableColumns(shifts),
      cashier: { id: users.id, displayName: users.displayName },
      closedBy: { id: closers.id, displayName: closers.displayName },
    })
    .from(shifts)
    .innerJoin(users, eq(users.id, shifts.cashierUserId))
    .leftJoin(closers, eq(closers.id, shifts.closedByUserId))

const selectShift = prepared((db, id: Slot<string>) => shiftsWithUsers(db).where(eq(shifts.id, id)))

export const storedShift = (db: Reader, id: string): SafeShiftSummary =>
  mapShift(mustExist(selectShift.get(db, id)))

/** An open shift comes with its sales so far. */
export async function liveShift(db: Reader, id: string): Promise<SafeShiftSummary> {
  const shift = selectShift.get(db, id)
  if (!shift) throw notFound(cashMessages.shiftNotFound)
  // The live figures are spread last to replace the stored ones, which stay at zero until the end.
  return mapShift(shift.status === 'open' ? { ...shift, ...(await liveShiftSalesMetrics(db, id)) } : shift)
}

/** Newest first, as stored: an open shift shows no sales yet. */
export function listShifts(db: Reader, query: ShiftListQuery): ShiftListResult {
  const { status, cashierUserId, page, pageSize } = query
  // Drizzle skips undefined conditions, so without either one the list has all shifts.
  const filter = and(
    status === 'all' ? undefined : eq(shifts.status, status),
    cashierUserId ? eq(shifts.cashierUserId, cashierUserId) : undefined,
  )
  const { limit, offset } = rowsOfPage(query)
  // The second sort key settles equal opening times, so that a shift can't move between pages.
  const rows = shiftsWithUsers(db)
    .where(filter)
    .orderBy(desc(shifts.openedAt), desc(shifts.seq))
    .limit(limit)
    .offset(offset)
    .all()
  // Counted with the same filter but no limit, so it covers all pages.
  return { items: rows.map(mapShift), total: countRows(db, shifts, filter), page, pageSize }
}

/**
 * The three closing amounts are null while the shift is open, so they can't go straight through
 * the plain conversion.
 */
const mapShift = (shift: ReturnType<typeof selectShift.all>[number]): WholeAnswer<SafeShiftSummary> => ({
  id: shift.id,
  status: shift.status,
  cashier: shift.cashier,
  closedBy: shift.closedBy,
  openingCash: fromCents(shift.openingCashCents),
  expectedCash: closingAmount(shift.expectedCashCents),
  actualCash: closingAmount(shift.actualCashCents),
  difference: closingAmount(shift.differenceCents),
  salesCount: shift.salesCount,
  salesTotal: fromCents(shift.salesTotalCents),
  cashSales: fromCents(shift.cashSalesCents),
  notes: shift.notes,
  openedAt: shift.openedAt,
  closedAt: shift.closedAt,
})
