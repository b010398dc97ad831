/*
 * Checks how the application starts and ends, and that browsers of a hosted shop are separate. A
 * start or a relaunch waits for a page while the service process runs, so when the process ends
 * instead, the wait rejects with the exit code, and the tests read the ending from that message.
 */
import { expect, test } from 'vitest'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from './application.ts'
import { ADMINISTRATOR, startHostedShop } from './hosted-shop.ts'
import { environmentForOrdering } from './ordering-platform.ts'

test('a second start on the same data exits at once, and the failure names its exit code', async () => {
  const folder = temporaryFolder()
  // Held until the test ends, so that the second start finds the folder in use.
  await using _first = await startApplication({ folder })
  await expect(startApplication({ folder })).rejects.toThrow('The application ended with 0')
})

test('the application ends with its own window, though a page of the ordering site is open', async () => {
  await using platform = await startTestPlatform()
  const folder = temporaryFolder()
  const environment = environmentForOrdering(platform, folder)
  await using application = await startApplication({ folder, environment, track: 'cafe' })
  const { page, restarted } = application
  const account = { code: platform.newAccountCode(), customerId: null }
  await page.evaluate(`desktopApi.onlineSite.saveAccount(${JSON.stringify(account)})`)
  await page.evaluate(`desktopApi.onlineSite.provision({ slug: 'mycafe', name: 'My café' })`)
  await page.evaluate(`desktopApi.onlineSite.open('admin')`)
  void page.evaluate('close()').catch(() => undefined) // the answer goes with the window
  // No relaunch is expected here. The wait is used to learn that the process has ended with code 0
  // while the site's page was still open.
  await expect(restarted()).rejects.toThrow('The application ended with 0')
})

test('each browser has cookies of its own', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using first = await shop.openBrowser()
  await using second = await shop.openBrowser()
  await first.page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await first.page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await first.page.click('button', 'تسجيل الدخول')
  await first.page.see('لوحة التحكم')
  // The second page was loaded before the sign-in, so only a reload shows whether the first
  // browser's session reaches it.
  await second.page.reload()
  await second.page.see('تسجيل الدخول')
})
