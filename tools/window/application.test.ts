import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from './application.ts'
import { ADMINISTRATOR, startHostedShop } from './hosted-shop.ts'

test('a second start on the same data exits at once, and the failure names its exit code', async () => {
  const folder = temporaryFolder()
  await using _first = await startApplication({ folder })
  await expect(startApplication({ folder })).rejects.toThrow('The application ended with 0')
})

test('each browser has cookies of its own', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using first = await shop.openBrowser()
  await using second = await shop.openBrowser()
  await first.page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await first.page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await first.page.click('button', 'تسجيل الدخول')
  await first.page.see('لوحة التحكم')
  await second.page.reload()
  await second.page.see('تسجيل الدخول')
})
