import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { portal, tabLabels } from '#renderer/einvoicing/portal-labels.ts'
import { setupFields } from '#renderer/einvoicing/setup/setup-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import type { Page } from './page.ts'

export const openPortal = (page: Page): Promise<void> => page.click('button', getShellRoute('zatca').label.ar)

/** Opens a tab of the e-invoicing portal with a fresh status, since nothing there polls. */
export async function openPortalTab(page: Page, tab: keyof typeof tabLabels): Promise<void> {
  await openPortal(page)
  await page.click('tab', tabLabels[tab])
  await page.click('button', portal.refresh)
}

type FieldName = keyof typeof setupFields

/** Types the test seller into these fields of the setup form, or into all. */
export async function fillDeviceForm(
  page: Page,
  names = Object.keys(setupFields) as readonly FieldName[],
): Promise<void> {
  for (const name of names) await page.type('textbox', setupFields[name].label, TEST_DEVICE_FORM[name])
}
