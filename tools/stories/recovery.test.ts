import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { startApplication } from '../window/application.ts'
import { installDamagedShop, LABNEH } from '../window/damaged-shop.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { signIn } from '../window/small-shop.ts'

test('a shop whose database is damaged goes back to its backup, and sells on above the last printed number', async () => {
  const folder = temporaryFolder()
  const shopFolder = await installDamagedShop(folder)
  await using application = await startApplication({ folder })
  const { page } = application
  await page.see(recovery.whatIsMissing.ar)
  await page.click('button', 'English')
  await page.type('textbox', recovery.lastInvoice.en, 'INV-000000')
  await page.click('button', recovery.goBack.en)
  await page.see('This number is lower than INV-000001')
  await page.type('textbox', recovery.lastInvoice.en, '٥٣٠')
  await page.click('button', recovery.goBack.en)

  const restored = await application.restarted()
  await signIn(restored)
  await sell(restored, LABNEH)
  expect(await invoiceNumbers(restored)).toEqual(['INV-000531', 'INV-000001'])
  expect(readdirSync(shopFolder).filter(name => name.includes('damaged'))).toHaveLength(1)
})

const invoiceNumbers = (page: Page): Promise<string[]> =>
  page.evaluate(`desktopApi.sales.listInvoices({})
    .then(({ items }) => items.map(({ invoiceNumber }) => invoiceNumber))`)
