import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { DeviceKeyFile, getKeyFilePath, registerDevice } from '#main/remote/index.ts'
import type { PlatformOrderSaleInput } from '#main/sales/index.ts'
import type { TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'

/**
 * A café that is connected to the platform, whichever way that hands its orders out. With the `db` and `userDataFolder` of
 * an earlier one, it has started again.
 */
export async function openTestCafe(
  platform: TestPlatform,
  { device = platform.device, ...options }: TestShopOptions & { device?: TestPlatform['device'] } = {},
) {
  const { userDataFolder = temporaryFolder() } = options
  registerDevice(new DeviceKeyFile(getKeyFilePath(userDataFolder), keyring), device)
  const shop = await openTestShop({
    getBusinessTrack: () => 'cafe',
    secureStorage: keyring,
    ...options,
    userDataFolder,
  })
  const { request } = shop
  const connection = { enabled: true, serverUrl: platform.url, token: platform.posToken }
  await request('online-orders:save-settings', connection)
  return {
    ...shop,
    sync: () => request('online-orders:sync-now'),
    open: () => request('restaurant-orders:list-open'),
    /** The platform gets durable delivery, or loses it, and is asked anew what it offers. */
    async changeMode(): Promise<void> {
      platform.durable = !platform.durable
      for (const enabled of [false, true]) await request('online-orders:save-settings', { enabled })
    },
    async move(orderId: string, ...statuses: readonly RestaurantOrderStatus[]): Promise<void> {
      for (const status of statuses) await request('restaurant-orders:set-status', { orderId, status })
    },
  }
}

/** What a sale needs to know of an order of one dish. */
export const soldOrder = (onlineOrderId: string): PlatformOrderSaleInput => ({
  onlineOrderId,
  orderNumber: 1,
  kind: 'drive-thru',
  tableName: null,
  items: [{ productName: 'Tea', quantity: 1, lineTotalCents: 1150 }],
  totalCents: 1150,
})
