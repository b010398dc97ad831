import type { shifts } from '../tables.ts'

/** A shift as the central server gets it. */
export const buildShiftPayload = (shift: typeof shifts.$inferSelect) => ({
  id: shift.id,
  status: shift.status,
  cashierUserId: shift.cashierUserId,
  openingCashCents: shift.openingCashCents,
  expectedCashCents: shift.expectedCashCents,
  actualCashCents: shift.actualCashCents,
  differenceCents: shift.differenceCents,
  salesCount: shift.salesCount,
  salesTotalCents: shift.salesTotalCents,
  cashSalesCents: shift.cashSalesCents,
  openedAt: shift.openedAt,
  closedAt: shift.closedAt,
})
