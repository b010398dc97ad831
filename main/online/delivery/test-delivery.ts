/*
 * Sets up a test shop with its own settings store and a sync that talks to a test platform, and
 * wraps both in short calls for tests. Settings are saved before the sync is built, and nothing is
 * fetched until a test polls. Log messages and announcements are collected instead of shown, so
 * that tests can check them.
 */
import { join } from 'node:path'
import { sales } from '#main/sales/tables.ts'
import type { TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { cartOf } from '#main/testing/test-sale.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { OnlineOrdersStore, STORE_FILE } from '../connection/online-orders-store.ts'
import { HybridOrderSync } from './hybrid-order-sync.ts'

export type TestDelivery = Awaited<ReturnType<typeof openTestDelivery>>

/** A shop that receives the platform's orders with the key of a registered device. */
export async function openTestDelivery(
  platform: TestPlatform,
  {
    device = platform.device,
    isRegistered = true,
    ...options
  }: TestShopOptions & {
    device?: TestPlatform['device']
    isRegistered?: boolean
  } = {},
) {
  const shop = await openTestShop(options)
  // Each shop has a folder of its own, so two tills in one test don't share settings or position.
  const store = new OnlineOrdersStore(join(temporaryFolder(), STORE_FILE), keyring)
  await store.saveSettings({ enabled: true, serverUrl: platform.url, token: platform.posToken })
  const logged: string[] = []
  let announcements = 0
  const sync = new HybridOrderSync({
    db: shop.db,
    store,
    sales: shop.sales.platform,
    // A copy, so that setting a field on the key doesn't change the platform's device; undefined
    // plays a till that isn't registered.
    deviceKey: () => (isRegistered ? { ...device } : undefined),
    trustedDeliveryDomain: '',
    // The count is handed out through a function below, because a plain property would stay at 0.
    onOrdersAvailable: () => announcements++,
    log: message => logged.push(message),
  })
  return {
    ...shop,
    store,
    sync,
    logged,
    poll: (forced = false) => sync.poll({ forced }),
    /** The owner opens an order at the register. */
    async checkout(onlineOrderId: string): Promise<string> {
      // Only orders that a poll has already brought in are found; for others the checkout gets an
      // empty id.
      const order = sync.listOrders().find(order => order.onlineOrderId === onlineOrderId)
      const saleId = await sync.checkout(order?.kitchenOrderId ?? '', shop.access.authorization.requireUser())
      // Undefined is turned into an error here, so that tests can use the result as a sale id.
      if (saleId === undefined) throw new Error('The platform has no durable delivery')
      return saleId
    },
    cartOf: (saleId: string) => cartOf(shop, saleId),
    /** How often the platform has said that orders wait. */
    announcements: () => announcements,
    kitchen: () =>
      shop
        .request('restaurant-orders:list-open')
        .then(orders => orders.map(({ label, status }) => `${label} ${status}`)),
    sold: () =>
      shop.db
        .select()
        .from(sales)
        .all()
        .map(({ platformOrderId, status, totalCents }) => [platformOrderId, status, totalCents]),
    [Symbol.dispose]: () => sync.stop(),
  }
}

/** Staff move an order on the kitchen display. */
export async function finishInKitchen({ request, sync }: TestDelivery, onlineOrderId: string): Promise<void> {
  const orderId = sync.listOrders().find(order => order.onlineOrderId === onlineOrderId)?.kitchenOrderId ?? ''
  // One status after the other, each awaited, so the order passes through every step as it would
  // on the display.
  for (const status of ['preparing', 'ready', 'completed'] as const)
    await request('restaurant-orders:set-status', { orderId, status })
}
