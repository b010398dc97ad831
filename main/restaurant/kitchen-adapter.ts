import { and, eq, ne, or } from 'drizzle-orm'
import type { AuditAction } from '#common/audit-actions.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { recordChange } from '#main/access/index.ts'
import { shiftTakingCash } from '#main/cashdesk/index.ts'
import { findRow, isoNow, type Reader, type Tx, updateRow } from '#main/runtime/index.ts'
import { doubtOf, endOfDoubt } from './earlier-orders.ts'
import { restaurantOrders } from './tables.ts'
import {
  cancellation,
  handOver,
  insertOrder,
  type NewOrder,
  writeSaleLink,
  writeStatus,
} from './write-order.ts'

/**
 * The kitchen for online ordering: no permission is checked, and nobody is the actor. Every write takes the caller's
 * transaction, so that it commits together with its audit record and the caller's own rows.
 */
export const kitchenOrderAdapter = {
  createOrder: (tx: Tx, order: Omit<NewOrder, 'tableId' | 'openedByUserId'>) => ({
    id: insertOrder(tx, order),
  }),

  describe: (tx: Tx, orderId: string, text: { label: string; notes: string }): void =>
    updateRow(tx, restaurantOrders, orderId, text),

  getStatus: (db: Reader, orderId: string): RestaurantOrderStatus | null =>
    findRow(db, restaurantOrders, orderId)?.status ?? null,

  /** Whether the customer has got it, or a part of it before it came back for more. */
  wasServed(db: Reader, orderId: string): boolean {
    const order = findRow(db, restaurantOrders, orderId)
    return order?.status === 'completed' || Boolean(order?.servedAt)
  },

  /** Staff have taken it off their lists without knowing what became of it. */
  isPutAway: (db: Reader, orderId: string): boolean => {
    const order = findRow(db, restaurantOrders, orderId)
    return order?.status === 'completed' && order.placedBefore !== null
  },

  /** It stands apart: it may have been made already. */
  isInDoubt(db: Reader, orderId: string): boolean {
    const order = findRow(db, restaurantOrders, orderId)
    return order !== undefined && Boolean(doubtOf(order))
  },

  endDoubt: (tx: Tx, orderId: string): void =>
    updateRow(tx, restaurantOrders, orderId, { placedBefore: null }),

  /** Checks no move: the caller reads the status in the same transaction, and walks `ORDER_TRANSITIONS`. */
  setStatus: (tx: Tx, orderId: string, status: RestaurantOrderStatus, handedOverAt?: string): void =>
    writeStatus(tx, orderId, status, { handedOverAt }),

  /** For an order that may have skipped statuses, whose times nobody knows but that of the last. */
  jumpTo: (tx: Tx, orderId: string, status: RestaurantOrderStatus, handedOverAt: string): void =>
    updateRow(tx, restaurantOrders, orderId, {
      status,
      ...endOfDoubt(status),
      ...(status === 'preparing' && { firedAt: isoNow() }),
      ...(status === 'cancelled' && cancellation(tx, orderId)),
      ...(status === 'completed' && handOver(tx, { handedOverAt })),
    }),

  /** Staff have taken the cash of a table, or of an order that is handed over later. */
  noteCashPayment: (tx: Tx, orderId: string, paidAt: string): void => {
    const { id, orderType, status } = restaurantOrders
    tx.update(restaurantOrders)
      .set({ cashShiftId: shiftTakingCash(tx, { at: paidAt }) })
      .where(and(eq(id, orderId), or(eq(orderType, 'dine-in'), ne(status, 'completed'))))
      .run()
  },

  linkSale: writeSaleLink,

  /** Leaves an order alone that has another sale by now. */
  releaseSale: (tx: Tx, orderId: string, saleId: string): void => {
    const { id, saleId: linked } = restaurantOrders
    tx.update(restaurantOrders)
      .set({ saleId: null })
      .where(and(eq(id, orderId), eq(linked, saleId)))
      .run()
  },

  audit: (tx: Tx, action: AuditAction, orderId: string, newValue: object): void =>
    recordChange(tx, {
      actor: null,
      action,
      entity: 'RestaurantOrder',
      entityId: orderId,
      newValue,
      metadata: { source: 'online-orders' },
    }),
}
