/*
 * Takes one data folder through three starts: retail, café, and retail again. Each change of
 * business relaunches the application, so the story goes on with the page that `restarted()`
 * returns and drops the one before. Users made in one business are then looked for in the other.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { business } from '#renderer/settings/sections/business.tsx'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { chooseRetail, employ, signIn } from '../window/small-shop.ts'
import { leaveStrangeBackup } from '../window/strange-backup.ts'

/** On the settings page, from the business that is open to the other one. */
async function leave(page: Page, open: BusinessTrack): Promise<void> {
  const change = business[open].change.ar
  await page.click('button', settingsFields.settingsTitle.ar)
  await page.within('group', settingsFields.settingsTitle.ar).click('button', settings.branch.ar)
  await page.click('button', change)
  // The button that opens the dialog, the dialog itself and its confirming button share one text,
  // so this click has to be confined to the dialog.
  await page.within('dialog', change).click('button', change)
}

test('each business of a device has its own users and pages, and begins empty beside a strange backup', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder })
  const store = await chooseRetail(application)
  await employ(store)
  await signIn(store)
  await store.see('المنتجات')
  // This needs the retail page, so it comes before `leave`, which ends that page.
  await leaveStrangeBackup(store, folder)
  await leave(store, 'retail')

  const choice = await application.restarted()
  await choice.see(join('ORBIPOS Backups (dev)', 'cafe'))
  await choice.gone(recovery.gone.ar)
  await choice.click('button', recovery.beginAnew.ar)
  const cafe = await application.restarted()
  await cafe.type('textbox', 'اسم المستخدم', 'barista')
  await cafe.type('textbox', 'الاسم المعروض', 'ليلى')
  await cafe.type('textbox', 'كلمة المرور', 'open sesame')
  await cafe.type('textbox', 'تأكيد كلمة المرور', 'open sesame')
  await cafe.click('button', 'إنشاء المسؤول')
  await cafe.click('button', 'المستخدمون')
  await cafe.see('@barista')
  await cafe.gone('@huda')
  await cafe.see('المنيو')
  await leave(cafe, 'cafe')

  const again = await application.restarted()
  // There is no `employ` this time: signing in works only if the user from the first start is
  // still there.
  await signIn(again)
  await again.click('button', 'المستخدمون')
  await again.see('@huda')
  await again.gone('@barista')
  expect(await again.evaluate('desktopApi.settings.getTrack()')).toEqual({ track: 'retail' })
})
