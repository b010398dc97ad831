import { expect, test } from 'vitest'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { backupKinds, backups } from '#renderer/settings/backup/backup-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { environmentFor, onboardDevice } from '../window/onboarded-device.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { signIn, stockedShop } from '../window/small-shop.ts'

const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'cash', amount: 9 }] } as const

test('an owner goes back to a backup, and neither the numbers nor the chain of e-invoices go back with it', async () => {
  await using gateway = await startTestGateway()
  const environment = environmentFor(gateway)
  await using application = await startApplication({
    folder: temporaryFolder(),
    track: 'retail',
    environment,
  })
  const page = await stockedShop(application)
  await onboardDevice(page, gateway)
  await sell(page, LABNEH)
  await expect.poll(() => chainAt(gateway)).toEqual([1])

  await page.click('button', getShellRoute('settings').label.ar)
  await page.within('group', settingsFields.settingsTitle.ar).click('button', settings.backup.ar)
  await page.click('button', backups.createBackup.ar)
  await page.see(backups.created.ar)
  await sell(page, LABNEH)
  await expect.poll(() => chainAt(gateway)).toEqual([1, 2])

  await page.within('row', backupKinds.manual.ar).click('button', common.select.ar)
  await page.type('textbox', backups.restoreWarning.ar, 'restore')
  await page.click('button', backups.restore.ar)
  const restored = await application.restarted()

  await signIn(restored)
  expect(await invoiceNumbers(restored)).toEqual(['INV-000001'])
  await sell(restored, LABNEH)
  expect(await invoiceNumbers(restored)).toEqual(['INV-000003', 'INV-000001'])
  await expect.poll(() => chainAt(gateway)).toEqual([1, 2, 3])
})

const invoiceNumbers = (page: Page): Promise<string[]> =>
  page.evaluate(`desktopApi.sales.listInvoices({})
    .then(({ items }) => items.map(({ invoiceNumber }) => invoiceNumber))`)
