import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { recordChange } from '#main/access/index.ts'
import { findRow, type Reader, type Tx } from '#main/runtime/index.ts'
import { restaurantOrders } from './tables.ts'
import { insertOrder, type NewOrder, writeSaleLink, writeStatus } from './write-order.ts'

export type KitchenOrderAdapter = typeof kitchenOrderAdapter

/**
 * The kitchen for online ordering: no permission is checked, and nobody is the actor. Every write takes the caller's
 * transaction, so that it commits together with its audit record and the caller's own rows.
 */
export const kitchenOrderAdapter = {
  createOrder: (tx: Tx, { orderType, label, notes }: Pick<NewOrder, 'orderType' | 'label' | 'notes'>) => ({
    id: insertOrder(tx, { orderType, label, notes }),
  }),

  getStatus: (db: Reader, orderId: string): RestaurantOrderStatus | null =>
    findRow(db, restaurantOrders, orderId)?.status ?? null,

  /** Checks no move: the caller reads the status in the same transaction, and walks `ORDER_TRANSITIONS`. */
  setStatus: writeStatus,

  linkSale: writeSaleLink,

  audit: (tx: Tx, action: string, orderId: string, newValue: object): void =>
    recordChange(tx, {
      actor: null,
      action,
      entity: 'RestaurantOrder',
      entityId: orderId,
      newValue,
      metadata: { source: 'online-orders' },
    }),
}
