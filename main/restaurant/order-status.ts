import { sql } from 'drizzle-orm'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'

/** An open order makes its table occupied and is listed for the kitchen. */
export const OPEN_STATUSES: readonly RestaurantOrderStatus[] = ['pending', 'preparing', 'ready']

export const ORDER_TRANSITIONS: Readonly<Record<RestaurantOrderStatus, readonly RestaurantOrderStatus[]>> = {
  pending: ['preparing', 'cancelled'],
  preparing: ['ready', 'cancelled'],
  ready: ['completed', 'cancelled'],
  completed: [],
  cancelled: [],
}

/** The open orders, for a FROM. The statuses are written out, because a partial index ignores bound values. */
export const OPEN_ORDERS = sql.raw(`(
  SELECT "seq", "id", "tableId", "status", "placedBefore" FROM "RestaurantOrder" INDEXED BY "RestaurantOrder_open_idx"
  WHERE "status" IN (${OPEN_STATUSES.map(status => `'${status}'`).join(', ')})
)`)

/**
 * The orders that were cancelled while the kitchen made them, for a FROM, until the cook has taken note. After a day nobody
 * needs to: many a café has no kitchen display.
 */
export const STOPPED_ORDERS = sql`(
  SELECT "id" AS "awaitedId" FROM "RestaurantOrder" INDEXED BY "RestaurantOrder_stopped_idx"
  WHERE "status" = 'cancelled' AND "firedAt" IS NOT NULL AND "dismissedAt" IS NULL
    AND "completedAt" > strftime('%Y-%m-%dT%H:%M:%fZ', iso_now(), '-1 day')
)`
