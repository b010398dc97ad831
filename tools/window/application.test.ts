import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from './application.ts'
import { ADMINISTRATOR, startHostedShop } from './hosted-shop.ts'

test('the application opens its window, and says why it did not', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder })
  await application.page.see('KOLVENPOS')
  await expect(startApplication({ folder })).rejects.toThrow('The application ended with 0')
}, 30_000)

test('a browser signs in to a hosted shop and keeps its session, another one has none', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using first = await shop.openBrowser()
  await using second = await shop.openBrowser()
  for (const { page } of [first, second]) await page.see('KOLVENPOS')
  await first.page.evaluate(`desktopApi.auth.login(${JSON.stringify(ADMINISTRATOR)})`)
  await first.page.reload()
  await first.page.see('KOLVENPOS')
  expect(await first.page.evaluate('desktopApi.auth.restore()')).toMatchObject({ username: 'owner' })
  expect(await second.page.evaluate('desktopApi.auth.restore()')).toBeNull()
}, 30_000)
