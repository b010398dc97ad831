/*
 * Opens a test shop with shortcuts for driving restaurant orders through it. Creating, moving and
 * listing orders goes through the shop's requests, while the stored row and the audit trail are
 * read straight from its database, so a test can compare what was asked with what was kept.
 */
import { like } from 'drizzle-orm'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { auditLogs } from '#main/access/tables.ts'
import { findRow } from '#main/runtime/index.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { restaurantOrders } from './tables.ts'

/**
 * The statuses to request in turn after creation: "completed" takes three moves, "cancelled" one,
 * and "pending" none.
 */
const MOVES_TO: Record<RestaurantOrderStatus, readonly RestaurantOrderStatus[]> = {
  pending: [],
  preparing: ['preparing'],
  ready: ['preparing', 'ready'],
  completed: ['preparing', 'ready', 'completed'],
  cancelled: ['cancelled'],
}

export async function openTestKitchen(options?: TestShopOptions) {
  const shop = await openTestShop(options)
  const move = (orderId: string, status: RestaurantOrderStatus) =>
    shop.request('restaurant-orders:set-status', { orderId, status })
  return {
    ...shop,
    move,
    /** Creates an order, moves it to the status, and returns its id. */
    async order(status: RestaurantOrderStatus = 'pending', fields: object = {}): Promise<string> {
      const { id } = await shop.request('restaurant-orders:create', fields)
      // Each move is awaited before the next, since the later ones build on it; a refused move
      // rejects the whole call.
      for (const step of MOVES_TO[status]) await move(id, step)
      return id
    },
    stored: (orderId: string) => findRow(shop.db, restaurantOrders, orderId),
    listOpen: () => shop.request('restaurant-orders:list-open'),
    audit: () => auditTrail(shop.db, like(auditLogs.entity, 'Restaurant%')),
  }
}

export type TestKitchen = Awaited<ReturnType<typeof openTestKitchen>>
