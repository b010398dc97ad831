import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import type { testClient } from '#main/testing/test-client.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/** A shop whose device has been created through its channel, and has no certificate yet. */
export async function shopWithDevice(gateway: TestGateway, changes: Partial<ZatcaDeviceForm> = {}) {
  const form = { ...TEST_DEVICE_FORM, ...changes }
  const shop = await openTestShop({ zatcaGateway: { baseUrl: gateway.baseUrl } })
  const { deviceId } = await shop.request('zatca:create-device', form)
  return {
    ...shop,
    deviceId,
    start: (otp = gateway.newOtp(form.environment)) =>
      shop.request('zatca:start-onboarding', { deviceId, otp }),
    finish: () => shop.request('zatca:finish-onboarding', { deviceId }),
  }
}

/** Oldest first, with step and outcome as one `action`, such as "ccsid.ok". */
export const journalOf = async ({ request }: Pick<ReturnType<typeof testClient>, 'request'>) =>
  (await request('zatca:onboarding-log'))
    .toReversed()
    .map(({ step, outcome, deviceId, detail }) => ({ action: `${step}.${outcome}`, deviceId, detail }))
