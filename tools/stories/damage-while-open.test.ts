/*
 * Damages the open database while a cashier is at work and follows the shop back to its last
 * backup. The cashier, who may not restore, is told whom to call; the owner then goes back and the
 * application restarts. The order of sale, backup, sale matters, because the second sale must be
 * missing from the backup for the numbers at the end to prove anything.
 */
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { damageText } from '#renderer/recovery/damage-text.ts'
import { recovery } from '#renderer/recovery/recovery-labels.ts'
import { findBackup } from '#renderer/recovery/use-damage.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { startApplication } from '../window/application.ts'
import { scan } from '../window/at-the-register.ts'
import { damageOpenStore, LABNEH, makeLastBackup } from '../window/damaged-shop.ts'
import { goTo } from '../window/go-to.ts'
import { invoiceNumbers, sell } from '../window/shop-sales.ts'
import { signIn, stockedShop } from '../window/small-shop.ts'

const BARCODE = '6281000000012'

test('a page of the sales is damaged at work: the cashier reads whom to call, and the owner goes back', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail' })
  const page = await stockedShop(application)
  await sell(page, LABNEH)
  await makeLastBackup(page)
  await sell(page, LABNEH)
  await signIn(page, 'huda')
  await page.evaluate('desktopApi.shifts.start({ openingCash: 0 })')
  // The register is on screen before the damage is done, so that the sale runs into it and not the
  // opening of the screen.
  await goTo(page, 'register')
  await page.see(register.waitingForInput.ar)
  damageOpenStore(folder, 'Sale')

  await page.press(...scan(BARCODE), 'F4')
  await page.within('dialog', payment.completePayment.ar).see('9.00')
  await page.press('Enter')
  await page.see(failureMessages.databaseDamaged.ar)
  await page.press('Escape')
  await page.see(damageText({ mayGoBack: false, whoMay: ['سامي الحربي'] }).ar)

  await signIn(page)
  await page.click('button', findBackup.ar)
  await page.see(recovery.whatIsMissing.ar)
  // The backup holds only INV-000001, so the owner names the last invoice that was issued. The
  // next sale then becomes INV-000003, and the lost number 2 isn't given out again.
  await page.type('textbox', recovery.lastInvoice.ar, 'INV-000002')
  await page.click('button', recovery.goBack.ar)
  const restored = await application.restarted()
  await signIn(restored)
  await sell(restored, LABNEH)
  expect(await invoiceNumbers(restored)).toEqual(['INV-000003', 'INV-000001'])
})
