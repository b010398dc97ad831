import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { chooseRetail, employ, signIn } from '../window/small-shop.ts'

const change = (page: Page, track: 'retail' | 'cafe') =>
  page.evaluate(`desktopApi.settings.setTrack({ track: '${track}' })`)

test('each business of a device has its own users and pages', async () => {
  await using application = await startApplication({ folder: temporaryFolder() })
  const store = await chooseRetail(application)
  await employ(store)
  await signIn(store)
  await store.see('المنتجات')
  await change(store, 'cafe')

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
  await change(cafe, 'retail')

  const again = await application.restarted()
  await signIn(again)
  await again.click('button', 'المستخدمون')
  await again.see('@huda')
  await again.gone('@barista')
  expect(await again.evaluate('desktopApi.settings.getTrack()')).toEqual({ track: 'retail' })
})
