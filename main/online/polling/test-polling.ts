/*
 * Opens a test shop with polling on top, connected to a given test platform. Store and database
 * live in the shop's own folder, so a shop reopened on the same two carries on from what was
 * written. The helpers act as staff or owner would, or sum up tables as short values that tests
 * can compare.
 */
import { join } from 'node:path'
import { isNotNull, like } from 'drizzle-orm'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { auditLogs } from '#main/access/tables.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { sales } from '#main/sales/tables.ts'
import type { TestPlatform } from '#main/testing/platform/test-platform.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { OnlineOrdersStore, STORE_FILE } from '../connection/online-orders-store.ts'
import { kitchenOrderIdOf } from '../order/kitchen-order-id.ts'
import { OrderPolling } from './order-polling.ts'

/** A shop that polls the platform's orders. */
export async function openTestPolling(platform: TestPlatform, options?: TestShopOptions) {
  const shop = await openTestShop(options)
  const { db, userDataFolder } = shop
  const store = new OnlineOrdersStore(join(userDataFolder, STORE_FILE), keyring)
  // A reopened shop finds its settings in the store file and keeps them; just a new one is
  // connected to the platform.
  if (!store.settings.tokenSet)
    await store.saveSettings({ enabled: true, serverUrl: platform.url, token: platform.posToken })
  const logged: string[] = []
  const polling = new OrderPolling({
    db,
    store,
    sales: shop.sales.platform,
    // The level goes in front, so a test can tell "info" from "warn" in one string.
    log: (level, message) => logged.push(`${level} ${message}`),
  })
  return {
    ...shop,
    store,
    polling,
    logged,
    // Gives the counts as a tuple, such as ['SYNCED', 0, 0, 1] for a pull that skipped one order.
    pull: () =>
      polling.pull().then(({ message, created, updated, skipped }) => [message, created, updated, skipped]),
    /** The process has died, and the shop opens again on what was written. */
    reopen: () => openTestPolling(platform, { db, userDataFolder }),
    /** The owner opens an order at the register. */
    checkout: (onlineOrderId: string) =>
      polling.checkout.open(kitchenOrderIdOf(onlineOrderId), shop.access.authorization.requireUser()),
    /** As staff do it, without telling the platform yet. */
    async move(onlineOrderId: string, status: RestaurantOrderStatus) {
      const orderId = kitchenOrderIdOf(onlineOrderId)
      // The kitchen's own status is set first; if that is refused, this throws and no push is
      // queued.
      await shop.request('restaurant-orders:set-status', { orderId, status })
      // Queues the push at most; it is sent with the next `flushPushes`.
      return polling.noteKitchenStatus(orderId, status)
    },
    kitchen: () =>
      db
        .select()
        .from(restaurantOrders)
        .all()
        .map(({ label, status }) => `${label} ${status}`),
    // Pairs of platform order and total in cents, one for each row, so a sale recorded twice shows
    // up twice.
    sold: () =>
      db
        .select()
        .from(sales)
        .all()
        .map(({ platformOrderId, totalCents }) => [platformOrderId, totalCents]),
    /** The invoices that were issued. */
    invoices: () => db.select().from(sales).where(isNotNull(sales.invoiceNumber)).all().length,
    // Just the actions, such as "online-order.link-sale", without their details.
    audit: () => auditTrail(db, like(auditLogs.action, 'online-order.%')).map(([action]) => action),
  }
}
