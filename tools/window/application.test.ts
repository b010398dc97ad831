import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from './application.ts'
import { ADMINISTRATOR, startHostedShop } from './hosted-shop.ts'

test('the window opens, comes back after a restart, and a start that fails says why', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder })
  await application.page.click('button', 'English')
  await application.page.click('button', 'Retail / Store')
  const page = await application.restarted()
  await page.see('Create the first administrator')
  await expect(startApplication({ folder })).rejects.toThrow('The application ended with 0')
}, 30_000)

test('a browser signs in to a hosted shop and stays signed in, another one does not', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using first = await shop.openBrowser()
  await using second = await shop.openBrowser()
  await first.page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await first.page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await first.page.click('button', 'تسجيل الدخول')
  await first.page.see('لوحة التحكم')
  await first.page.reload()
  await first.page.see('لوحة التحكم')
  await second.page.reload()
  await second.page.see('تسجيل الدخول')
}, 30_000)
