import type { AuthenticatedUser } from '#contract/access.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { shiftTakingCash } from '#main/cashdesk/index.ts'
import { findRow, insertRow, isoNow, newId, type Tx, updateRow } from '#main/runtime/index.ts'
import { endOfDoubt } from './earlier-orders.ts'
import { restaurantOrders } from './tables.ts'

// The writes that staff and online ordering share. They check nothing and write no audit record.

export type NewOrder = Pick<
  typeof restaurantOrders.$inferInsert,
  | 'id'
  | 'tableId'
  | 'orderType'
  | 'label'
  | 'notes'
  | 'openedByUserId'
  | 'status'
  | 'openedAt'
  | 'placedBefore'
>

const STAMPS = {
  pending: undefined,
  preparing: 'firedAt',
  ready: 'readyAt',
  completed: undefined, // `handOver` knows when
  cancelled: undefined, // `cancellation` knows what it replaces
} as const satisfies Record<RestaurantOrderStatus, unknown>

/** Returns the id of the new order, which is "pending" unless it says otherwise. */
export function insertOrder(tx: Tx, order: NewOrder): string {
  const { id = newId() } = order
  insertRow(tx, restaurantOrders, { ...order, id })
  return id
}

interface HandOver {
  /** Without one, the platform has reported it. */
  readonly actor?: AuthenticatedUser
  /** Absent: now. The platform may report it much later. */
  readonly handedOverAt?: string | undefined
}

/** What a completed order holds of its hand-over. */
export const handOver = (tx: Tx, { actor, handedOverAt }: HandOver) => ({
  completedAt: handedOverAt ?? isoNow(),
  cashShiftId: shiftTakingCash(tx, { actor, at: handedOverAt }),
})

/** What a cancelled order holds. That it was served before isn't forgotten. */
export const cancellation = (tx: Tx, orderId: string) => ({
  completedAt: isoNow(),
  servedAt: findRow(tx, restaurantOrders, orderId)?.completedAt,
})

/** Writes the status with its time; earlier times stay. */
export function writeStatus(tx: Tx, orderId: string, status: RestaurantOrderStatus, by: HandOver = {}): void {
  const stamp = STAMPS[status]
  updateRow(tx, restaurantOrders, orderId, {
    status,
    ...(stamp && { [stamp]: isoNow() }),
    ...endOfDoubt(status, by.actor),
    ...(status === 'completed' && handOver(tx, by)),
    ...(status === 'cancelled' && cancellation(tx, orderId)),
  })
}

export const writeSaleLink = (tx: Tx, orderId: string, saleId: string): void =>
  updateRow(tx, restaurantOrders, orderId, { saleId })
