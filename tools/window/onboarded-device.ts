import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import type { Page } from './page.ts'

/** What an application is started with to reach this gateway: `startApplication({ folder, environment })`. */
export const environmentFor = (gateway: TestGateway) => ({ KOLVEN_ZATCA_URL: gateway.baseUrl })

/** Creates a device and takes it to its production certificate; the owner must be signed in. Returns its id. */
export async function onboardDevice(
  page: Page,
  gateway: TestGateway,
  changes: Partial<ZatcaDeviceForm> = {},
): Promise<string> {
  const form = { ...TEST_DEVICE_FORM, ...changes }
  const otp = gateway.newOtp(form.environment)
  return String(await page.evaluate(`(${onboardInPage})(${JSON.stringify(form)}, '${otp}')`))
}

/** Serialized and run in the page, so it must not use outer variables. */
async function onboardInPage(form: ZatcaDeviceForm, otp: string): Promise<string> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { zatca } = desktopApi
  const { deviceId } = await zatca.createDevice(form)
  const started = await zatca.startOnboarding({ deviceId, otp })
  const finished = started.success ? await zatca.finishOnboarding({ deviceId }) : started
  if (!finished.success) throw new Error(`The device was not onboarded: ${finished.error}`)
  return deviceId
}
