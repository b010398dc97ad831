/*
 * Turns a stored order into the summary that callers receive. What isn't in the order's own row
 * comes in a second argument; without it the table code is null, and the line count and total are
 * 0.
 */
import { fromCents } from '#common/decimal.ts'
import type { RestaurantOrderSummary } from '#contract/restaurant.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { restaurantOrders } from './tables.ts'

export type OrderRow = typeof restaurantOrders.$inferSelect

/** Only the list of open orders reads these. */
interface Listed {
  readonly tableCode: string | null
  readonly lineCount: number
  readonly totalCents: number
}

/**
 * These mean "not read", not an order without lines or value.
 */
const UNREAD: Listed = { tableCode: null, lineCount: 0, totalCents: 0 }

export const toOrderSummary = (order: OrderRow, listed = UNREAD): WholeAnswer<RestaurantOrderSummary> => ({
  id: order.id,
  saleId: order.saleId,
  tableId: order.tableId,
  tableCode: listed.tableCode,
  orderType: order.orderType,
  status: order.status,
  label: order.label,
  notes: order.notes,
  openedAt: order.openedAt,
  firedAt: order.firedAt,
  readyAt: order.readyAt,
  completedAt: order.completedAt,
  lineCount: listed.lineCount,
  total: fromCents(listed.totalCents),
})
