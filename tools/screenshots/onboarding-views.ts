/*
 * Takes one test device through its onboarding and photographs the stages on the way. A view is
 * opened up to four times, once for each language and theme, so the steps that move the device on
 * are not part of the views: they are calls to the desktop API between the batches. Each batch has
 * to stand before the call that ends its stage.
 */
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { portal, tabLabels } from '#renderer/einvoicing/portal-labels.ts'
import { onboarding, setup } from '#renderer/einvoicing/setup/setup-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import type { Page } from '../window/page.ts'
import { photograph, type View } from './photographer.ts'

/** Photographs each stage of the onboarding, and leaves the shop with an onboarded device. */
export async function photographOnboarding(page: Page, gateway: TestGateway): Promise<void> {
  const onboardingTab = () => page.click('tab', tabLabels.onboarding)
  const inPortal = (name: string, show: () => Promise<void>): View => ({
    name,
    // The page passed in goes unused: `show` works on the outer `page`, which is the same one that
    // `photograph` gets.
    async open(_, text) {
      await page.click('button', text(getShellRoute('zatca').label))
      await show()
    },
  })

  await photograph(page, [
    inPortal('zatca-setup', () => page.see(setup.create)),
    inPortal('zatca-setup-problems', () => page.click('button', setup.create)),
  ])
  const form = JSON.stringify(TEST_DEVICE_FORM)
  const { deviceId } = await page.evaluate<{ deviceId: string }>(`desktopApi.zatca.createDevice(${form})`)
  await photograph(page, [
    inPortal('zatca-wrong-otp', async () => {
      await onboardingTab()
      await page.type('textbox', onboarding.otp, '000000')
      await page.click('button', onboarding.requestCompliance)
      await page.see('رد الهيئة')
    }),
  ])
  // The code is asked for the same environment that the device was created in.
  const otp = gateway.newOtp(TEST_DEVICE_FORM.environment)
  await page.evaluate(`desktopApi.zatca.startOnboarding(${JSON.stringify({ deviceId, otp })})`)
  await photograph(page, [
    inPortal('zatca-compliance', onboardingTab),
    inPortal('zatca-unlink', () => page.click('button', portal.unlink)),
  ])
  await page.evaluate(`desktopApi.zatca.finishOnboarding(${JSON.stringify({ deviceId })})`)
}
