/*
 * Opens shops whose database is damaged, lacks its newest sales or is gone, and follows the
 * recovery until they sell again. Going back to a backup or finding the file again restarts the
 * application, so the story continues on the page from restarted() and signs in anew. The invoice
 * list then shows which sales came back, and that the next number lies above the last one known.
 */
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { bannerActions } from '#renderer/shell/banner-texts.ts'
import { startApplication } from '../window/application.ts'
import { installDamagedShop, LABNEH } from '../window/damaged-shop.ts'
import { installShopWithoutLog, removeShop, renameDatabase } from '../window/lost-data.ts'
import { invoiceNumbers, sell } from '../window/shop-sales.ts'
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
  await page.see('This number is lower than INV-000002')
  // Arabic digits without the prefix are accepted too: 530 stands for INV-000530, so the next sale
  // becomes INV-000531.
  await page.type('textbox', recovery.lastInvoice.en, '٥٣٠')
  await page.click('button', recovery.goBack.en)

  const restored = await application.restarted()
  await signIn(restored)
  await sell(restored, LABNEH)
  expect(await invoiceNumbers(restored)).toEqual(['INV-000531', 'INV-000001'])
  // The damaged database must be kept under another name, and just once.
  expect(readdirSync(shopFolder).filter(name => name.includes('damaged'))).toHaveLength(1)
})

test('a shop that lost its newest sales says so, and one whose data file is gone takes it back, or a backup', async () => {
  const folder = temporaryFolder()
  await installShopWithoutLog(temporaryFolder(), folder)
  // The block closes the application at its end, before the database is renamed under it.
  {
    await using application = await startApplication({ folder })
    const { page } = application
    await signIn(page)
    await page.see('INV-000002')
    await page.click('button', bannerActions['confirm-missing-sales'].ar)
    await sell(page, LABNEH)
    // INV-000002 is lost but was given out, so the new sale takes 3 and leaves the gap.
    expect(await invoiceNumbers(page)).toEqual(['INV-000003', 'INV-000001'])
  }
  const putBack = renameDatabase(folder)
  {
    await using application = await startApplication({ folder })
    await application.page.see(recovery.gone.ar)
    // The file returns while the recovery page is open, so the button has to look for it again.
    putBack()
    await application.page.click('button', recovery.fileIsBack.ar)
    const reopened = await application.restarted()
    await signIn(reopened)
    expect(await invoiceNumbers(reopened)).toEqual(['INV-000003', 'INV-000001'])
  }
  // Now the whole shop is gone and only a backup can help.
  removeShop(folder)
  await using application = await startApplication({ folder })
  const { page } = application
  await page.see(recovery.gone.ar)
  await page.see(join('ORBIPOS Backups (dev)', 'retail')) // another till may have left it there
  await page.see(recovery.maybeStrange.ar)
  await page.type('textbox', recovery.lastInvoice.ar, 'INV-000003')
  await page.click('button', recovery.goBack.ar)
  const restored = await application.restarted()
  await signIn(restored)
  await sell(restored, LABNEH)
  // The backup holds only the first sale; the number typed above makes the next one INV-000004 and
  // not a second INV-000002.
  expect(await invoiceNumbers(restored)).toEqual(['INV-000004', 'INV-000001'])
})
