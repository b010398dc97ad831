import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import type { TestGateway } from './gateway/test-gateway.ts'
import { onboardDevice } from './test-onboarding.ts'
import { openTestShop, type TestShopOptions } from './test-shop.ts'

interface OnboardedShopOptions extends TestShopOptions {
  /** What differs from `TEST_DEVICE_FORM`. */
  readonly device?: Partial<ZatcaDeviceForm>
}

/** A test shop whose device is onboarded at the gateway, in "production" unless `device` says otherwise. */
export async function openOnboardedShop(
  gateway: TestGateway,
  { device, ...given }: OnboardedShopOptions = {},
) {
  const options = { ...given, zatcaGateway: { baseUrl: gateway.baseUrl, ...given.zatcaGateway } }
  const shop = await openTestShop(options)
  const deviceId = await onboardDevice(shop.einvoicing.manager, gateway, device)
  const { db, userDataFolder } = shop
  return {
    ...shop,
    deviceId,
    /** New services on the same database and state files. */
    async restart(changes: TestShopOptions = {}) {
      await shop.jobs.stop()
      return { ...(await openTestShop({ ...options, db, userDataFolder, ...changes })), deviceId }
    },
  }
}
