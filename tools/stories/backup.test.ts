/*
 * Plays a shop's story of two restores against a test e-invoicing gateway. First the shop returns
 * to a backup on the same computer while an e-invoice is still unsent, then a second computer
 * takes over with nothing but the mirrored backups. The steps depend on each other through invoice
 * numbers and the gateway's chain: five invoices are issued before the computer is lost, and the
 * sixth comes from the new one. A restore restarts the application, so the helpers that restore
 * hand back a new page, and the old one must not be used again.
 */
import { cpSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { BackupRecord } from '#contract/backup.ts'
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { obstacles, portal } from '#renderer/einvoicing/portal-labels.ts'
import { onboarding } from '#renderer/einvoicing/setup/setup-labels.ts'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { backupKinds, backups } from '#renderer/settings/backup/backup-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { bannerActions } from '#renderer/shell/banner-texts.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { environmentFor, onboardDevice } from '../window/onboarded-device.ts'
import type { Page } from '../window/page.ts'
import { fillDeviceForm } from '../window/portal.ts'
import { enrolCustomers, invoiceNumbers, sell } from '../window/shop-sales.ts'
import { employ, signIn, stockedShop } from '../window/small-shop.ts'

/**
 * The folder of backup copies inside the application's folder, and the one thing carried over to
 * the new computer.
 */
const MIRROR = 'ORBIPOS Backups (dev)'
/**
 * One piece at 9, paid exactly in cash.
 */
const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'cash', amount: 9 }] } as const

test('a shop goes back to a backup, then loses its computer and goes on from the copies on a new one', async () => {
  await using gateway = await startTestGateway()
  const start = (folder: string) =>
    startApplication({ folder, track: 'retail', environment: environmentFor(gateway) })
  const lost = temporaryFolder()
  let atLastBackup: unknown
  let lastBackup: BackupRecord
  // The block ends the first application's life: it is disposed of here, before its backup copies
  // are taken to the other folder.
  {
    await using application = await start(lost)
    const page = await goBack(application, gateway)
    atLastBackup = await runUpDebts(page)
    lastBackup = await page.evaluate('desktopApi.backup.create()')
    // Sold after the backup, so the copy ends at INV-000004 while INV-000005 has been issued and
    // has reached the gateway.
    await sell(page, LABNEH)
    await expect.poll(() => chainAt(gateway)).toEqual([1, 2, 3, 4, 5])
  }
  const folder = temporaryFolder()
  cpSync(join(lost, MIRROR), join(folder, MIRROR), { recursive: true })
  await using application = await start(folder)
  await employ(application.page)
  const page = await restoreOnNewComputer(application, lastBackup)
  // Compares with the state taken just before the backup, so the sale of INV-000005 must have left
  // no trace in stock, invoices, debts or books.
  expect(await stateOf(page)).toEqual(atLastBackup)

  await linkAgain(page, gateway)
  await sell(page, LABNEH)
  expect((await invoiceNumbers(page))[0]).toBe('INV-000006')
  // The invoice number goes on from the old computer, but the newly linked device starts its own
  // e-invoice counter at 1.
  await expect
    .poll(() => gateway.invoices('production').at(-1))
    .toMatchObject({ id: 'INV-000006', counter: 1 })
})

/** Restores a backup that knows neither the last sale nor its e-invoice, which the gateway hasn't got yet. */
async function goBack(application: RunningApplication, gateway: TestGateway): Promise<Page> {
  const page = await stockedShop(application)
  await onboardDevice(page, gateway)
  await sell(page, LABNEH)
  // The first invoice must have arrived before the backup is made, so that only the second one is
  // unsent later.
  await expect.poll(() => chainAt(gateway)).toEqual([1])
  await openBackups(page)
  await page.click('button', backups.createBackup.ar)
  // The folder's path is shown in a directional isolate, and U+2069 is the character that closes
  // it after the last part of the path.
  await page.see('retail\u2069. كل النسخ محفوظة على هذا الجهاز')
  // Requests for invoices fail until `behave` is called, which keeps the second sale's e-invoice
  // pending across the restore.
  gateway.misbehave({ kind: 'hang-up' }, { on: '/invoices/', times: Infinity })
  await sell(page, LABNEH)
  await expect.poll(() => page.evaluate('desktopApi.zatca.alerts()')).toMatchObject({ pending: 1 })

  await confirmRestore(page, backupKinds.manual.ar)
  const restored = await application.restarted()
  await signIn(restored)
  // The backup was made after one sale, so INV-000002 is gone from the books.
  expect(await invoiceNumbers(restored)).toEqual(['INV-000001'])
  gateway.behave()
  // Asks for the unsent e-invoice now instead of waiting for the next attempt.
  await restored.evaluate('desktopApi.zatca.retryNow()')
  await sell(restored, LABNEH)
  // The number 2 isn't given out again, though the restored books don't know it. The gateway still
  // receives 1, 2 and 3 without a gap.
  expect(await invoiceNumbers(restored)).toEqual(['INV-000003', 'INV-000001'])
  await expect.poll(() => chainAt(gateway)).toEqual([1, 2, 3])
  return restored
}

/** Starts the books and sells on account. Answers the state of the shop after that. */
async function runUpDebts(page: Page): Promise<unknown> {
  await page.evaluate('desktopApi.accounting.enable({ openingCash: 500, openingBank: 0 })')
  const [customerId] = await enrolCustomers(page)
  // Two pieces at 9 make the 18 that the customer owes.
  await sell(page, { goods: { LABNEH: 2 }, payments: [{ method: 'credit', amount: 18 }], customerId })
  return await stateOf(page)
}

/**
 * Expects an application that already has its staff but not yet the old shop's data.
 */
async function restoreOnNewComputer(
  { page, restarted }: RunningApplication,
  { createdAt }: BackupRecord,
): Promise<Page> {
  await signIn(page)
  await openBackups(page)
  // The backup is found by its time, as the record was handed over from the first computer.
  await confirmRestore(page, formatDateTime(createdAt))
  await page.see('آخر رقم في النسخة هو INV-000004')
  // The copy knows numbers up to 4, but the shop issued one more before the loss. Entering 5 makes
  // the next sale number 6, so no number is used twice.
  await page.type('textbox', recovery.lastInvoice.ar, 'INV-000005')
  await page.click('button', backups.restore.ar)
  const restored = await restarted()
  await signIn(restored)
  return restored
}

/**
 * Needs a signed-in page in Arabic, as the buttons are found by their Arabic labels.
 */
async function openBackups(page: Page): Promise<void> {
  await page.click('button', getShellRoute('settings').label.ar)
  await page.within('group', settingsFields.settingsTitle.ar).click('button', settings.backup.ar)
}

/** `backup` is a text in its row. */
async function confirmRestore(page: Page, backup: string): Promise<void> {
  await page.within('row', backup).click('button', common.select.ar)
  // The word has to be typed out before the restore button is pressed.
  await page.type('textbox', backups.restoreWarning.ar, 'restore')
  await page.click('button', backups.restore.ar)
}

/**
 * The restored shop has lost its link to the gateway, which the banner reports. A fresh one-time
 * password is needed, and the compliance certificate has to be requested before the production
 * one.
 */
async function linkAgain(page: Page, gateway: TestGateway): Promise<void> {
  await page.click('button', bannerActions['link-device'].ar)
  await page.see(obstacles.lost.title)
  await page.click('button', portal.linkAgain)
  await fillDeviceForm(page)
  await page.press('Enter')
  await page.type('textbox', onboarding.otp, gateway.newOtp('production'))
  await page.click('button', onboarding.requestCompliance)
  await page.click('button', onboarding.requestProduction)
  await page.see(onboarding.completeText)
}

/** The goods, the invoices, the debts and the books. */
const stateOf = (page: Page): Promise<unknown> =>
  page.evaluate(`desktopApi.accounting.reconcile().then(() => Promise.all([
    desktopApi.products.list({}), desktopApi.sales.listInvoices({}),
    desktopApi.customers.list({}), desktopApi.accounting.trialBalance({}),
  ]))`)
