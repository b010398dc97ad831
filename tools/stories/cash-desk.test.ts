/*
 * Follows cash through two separate counts, the shift and the cash session, and then reads the
 * stored expense from the database file. The shift is opened first and closed last, with the
 * session inside it. The expense changes what the session expects and leaves the shift's expected
 * amount alone. Slips such as a scan into an amount field, a double submit and a held Enter are
 * made on purpose and must have no effect.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { formMessages } from '#contract/messages/form-messages.ts'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { openDatabase } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { trackDatabaseFilePath } from '#main/tracks/track-state.ts'
import { cash, expenseVat } from '#renderer/cashdesk/cash-labels.ts'
import { shifts } from '#renderer/cashdesk/shift-labels.ts'
import { shellUi } from '#renderer/shell/labels.ts'
import { amountOutOfRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { fill } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import { goTo } from '../window/go-to.ts'
import { employ, signIn } from '../window/small-shop.ts'

test('an owner starts a shift, pays an expense from the drawer, and closes both', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.resize(1440, 900)
  const header = page.within('banner', shellUi.appHeader.ar)
  // Looks for the notice's name anywhere in the page's local storage, so it doesn't depend on the
  // key under which notices are kept.
  const hasShiftNotice = () =>
    page.evaluate<boolean>(`JSON.stringify(localStorage).includes('shift-not-started')`)

  await goTo(page, 'shifts')
  await page.see(shifts.noShiftsFound.ar)
  await header.see(shifts.notStarted.ar)
  // The setting is on at the start: the first click turns it off and must remove the notice, the
  // second turns it on and must bring it back.
  for (const isRequired of [false, true]) {
    await page.click('checkbox', common.enabled.ar)
    await expect.poll(hasShiftNotice).toBe(isRequired)
  }
  await header.find('button', fill(shellUi.openNotifications.ar, { count: 1 }))
  await header.find('button', shellUi.openUserMenu.ar)
  await page.click('button', shifts.startShift.ar)
  // Waits for the amount field, so that the scan really meets the open dialog.
  await page.find('textbox', shifts.openingCash.ar)
  await page.press(...'62810007', 'Enter') // a scan, which must neither fill in the drawer nor start the shift
  // Typed at a person's pace and in Arabic digits. Had any digit of the scan stayed, the amount
  // seen below wouldn't be 160.00.
  await page.typeByHand(...'١٦٠', 'Enter')
  await header.see(shifts.openSince.ar)
  await page.see('160.00')
  expect(await hasShiftNotice()).toBe(false)

  await goTo(page, 'cash')
  await page.click('button', cash.openSession.ar)
  await page.type('textbox', cash.openingBalance.ar, '500')
  await page.press('Enter')
  await page.click('button', cash.recordTransaction.ar)
  const form = page.within('dialog', cash.recordTransaction.ar)
  await form.click('button', cash.saveTransaction.ar)
  await form.see(formMessages.cashAmountMissing.ar)
  await form.choose('combobox', common.kind.ar, cash.expense.ar)
  await form.type('textbox', common.amount.ar, '1000000000')
  // One thousand million is above the accepted limit, which the form reports without being
  // submitted.
  await form.see(amountOutOfRange.ar)
  await form.type('textbox', common.amount.ar, '115')
  await form.click('textbox', expenseVat.tax.ar)
  await page.typeByHand(...'15', 'Enter')
  // A VAT amount alone isn't enough: until its recovery is chosen as well, Enter saves nothing.
  await form.see('حدد مبلغ ضريبة المصروف')
  await form.choose('combobox', expenseVat.recovery.ar, expenseVat.partial.ar)
  await form.type('textbox', expenseVat.percent.ar, '')
  await page.typeByHand(...'12.5')
  // Submits twice within one script, leaving the page no time to close the form in between. One
  // expense must result, as the 385.00 below and the single stored row show.
  await page.evaluate(`for (const press of [1, 2]) document.activeElement.form.requestSubmit()`)
  await page.within('row', cash.expense.ar).see('-115.00')

  await page.click('button', cash.closeSession.ar)
  const closing = page.within('dialog', cash.closeCashSession.ar)
  // 500.00 at the opening less the expense of 115.00.
  await closing.see(`${cash.actualBalance.ar}\n385.00`)
  // Arabic digits with the Arabic comma as the decimal sign: 382.50 − 385.00 = −2.50.
  await page.typeByHand(...'٣٨٢،٥')
  await closing.see('-2.50')
  await page.press('Enter')
  await page.see(cash.noOpenSessionHint.ar)
  await page.within('row', '382.50').see('-2.50')

  await goTo(page, 'shifts')
  await page.click('button', shifts.endShift.ar)
  await page.type('textbox', shifts.countedCash.ar, '150')
  await page.press('Escape')
  // After Escape the focus is back on the button, which the held Enter below relies on.
  await expect.poll(() => page.evaluate('document.activeElement.textContent')).toBe(shifts.endShift.ar)
  // the count survives the cancel, and a held Enter opens the dialog without ending the shift
  await page.hold('Enter', () => page.within('dialog', shifts.endShift.ar).see('-10.00'))
  // Typing replaces the kept 150. The difference is 155 − 160 = −5.00, so the session's expense
  // doesn't count in the shift.
  await page.typeByHand(...'155', 'Enter')
  await header.see(shifts.notStarted.ar)
  await page.within('row', '155.00').see('-5.00')

  // The application is stopped before its database file is opened from here, so that the two don't
  // use it at once.
  await application.stop()
  const db = openDatabase(trackDatabaseFilePath(join(folder, DATABASE_FILE_NAME), 'retail'))
  const stored = db.select().from(cashTransactions).all()
  db.close()
  // Exactly one row, in cents. 12.5% of the 1500 is 187.5, which is rounded up to 188.
  expect(stored).toMatchObject([{ amountCents: 11500, taxCents: 1500, recoverableTaxCents: 188 }])
})
