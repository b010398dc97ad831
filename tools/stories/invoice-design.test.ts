/*
 * Edits the demo invoices inside their preview frame and checks the result as text, as fields, as
 * a QR code and as a PDF. Typing causes the frame's document to be built anew, so the steps wait
 * for a new total or text before they go on. Keys sent to the page instead of a named field land
 * wherever the focus is, which tests that focus and caret outlive the rebuild. The retail test
 * runs in Arabic; the café test moves from Arabic to English.
 */
import { readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import jsQR from 'jsqr'
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { shownPath } from '../wine/windows-command.ts'

async function readQrCode(page: Page): Promise<string> {
  const image = `document.querySelector('iframe').contentDocument.querySelector('img[alt="ZATCA QR"]').src`
  // The image source is a data URL, and the part after the comma is the PNG in base64.
  const png = PNG.sync.read(Buffer.from((await page.evaluate<string>(image)).split(',')[1] ?? '', 'base64'))
  const code = jsQR.default(new Uint8ClampedArray(png.data), png.width, png.height)
  // The code holds base64 text that is decoded once more, as UTF-8. If no code is found the result
  // is an empty string, and the caller's match fails.
  return Buffer.from(code?.data ?? '', 'base64').toString()
}

test('a shopkeeper types into the demo invoice, and saves it as a PDF', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.click('button', 'الفواتير')
  await page.click('button', 'تصميم الفاتورة')
  const sheet = page.frame('قالب فاتورة التجزئة')
  await sheet.see('115.00')

  // each pause brings a new document; the half-typed number and then the caret within it stay
  await sheet.type('سعر الوحدة 1', '12.')
  await sheet.see('27.60')
  // Completes 12.5, then moves the caret back to between the 2 and the point. With a quantity of 2
  // and 15% VAT the total is 12.5 × 2 × 1.15 = 28.75.
  await page.press('5', 'ArrowLeft', 'ArrowLeft')
  await sheet.see('28.75')
  // The 0 lands at the caret and makes 120.5, so 277.15. Had the caret jumped to the end, the
  // price would be 12.50 and the total unchanged.
  await page.press('0')
  await sheet.see('277.15')

  await page.click('button', '+ منتج')
  await sheet.type('الصنف 2', 'تمر')
  // The leading zero is dropped: the row adds 10 × 1.15 = 11.50 to 277.15, and the field later
  // reads 10.
  await sheet.type('سعر الوحدة 2', '010')
  await sheet.see('288.65')
  // Removes the first row. The second one moves up and is called item 1 in the field check below.
  await sheet.click('×')
  await sheet.type('اسم المؤسسة', 'مؤسسة النخيل')
  await sheet.click('الرقم الضريبي')
  // The 9 after Enter must not be added to the number; the field check below expects the 15 digits
  // alone.
  await page.press(...'310000000000003', 'Enter', '9')
  await sheet.see('310000000000003')
  // Seller, VAT number, total and VAT in this order: 10.00 plus 1.50 makes 11.50. The s flag lets
  // the dots match line breaks, which may occur among the bytes between the values.
  expect(await readQrCode(page)).toMatch(/مؤسسة النخيل.*310000000000003.*11\.50.*1\.50/s)

  await page.click('button', 'ضريبية B2B')
  await page.see('لن تُعرض فاتورة ضريبية')
  // No field is named, so the digits reach the buyer's VAT number only if choosing B2B has put the
  // focus there.
  await page.typeByHand(...'300000000000003')
  await sheet.see('بيانات المشتري')
  await sheet.click('شبكة')
  await expect.poll(() => page.evaluate(`frames[0].document.querySelector('.on').textContent`)).toBe('شبكة')
  // An exact comparison of all fields, so a leftover second row would fail it too. An ellipsis
  // marks a value not filled in yet.
  expect(await sheet.fields()).toEqual({
    'اسم المؤسسة': 'مؤسسة النخيل',
    'الرقم الضريبي': '310000000000003',
    'السجل التجاري': '…',
    'الرمز البريدي': '…',
    'اسم العميل': 'عميل تجريبي',
    'الرقم الضريبي للمشتري': '300000000000003',
    'الصنف 1': 'تمر',
    'رمز الصنف 1': '',
    'الكمية 1': '1',
    'سعر الوحدة 1': '10',
  })

  await page.click('button', 'حفظ PDF')
  const dialog = await application.nextDialog()
  expect(basename(dialog.proposed ?? '')).toBe('retail-preview-DEMO-0001.pdf')
  const file = join(folder, 'demo.pdf')
  dialog.accept(file)
  await page.see(`تم حفظ PDF: ${shownPath(file)}`)
  // latin1 maps each byte to one character, so binary content can be read as text to look at the
  // signature.
  expect(readFileSync(file, 'latin1')).toMatch(/^%PDF-/)

  await page.click('button', 'إخفاء تصميم الفاتورة')
  await page.see('لا توجد فواتير بعد')
  await page.click('button', 'تصميم الفاتورة')
  // Hiding the design discards what was typed: the total and the shop's name are back to the
  // demo's own.
  await sheet.see('115.00')
  expect(await sheet.fields()).toMatchObject({ 'اسم المؤسسة': 'My Store', 'الرقم الضريبي': '…' })
})

test("a café's demo follows the language, and its blank rows can be brought back", async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'cafe' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.click('button', 'الفواتير')
  await page.click('button', 'تصميم الفاتورة')
  await page.frame('قالب فاتورة الكافيه').type('الكمية 2', '3')
  await page.click('button', `${settingsFields.switchDirection.ar} RTL`)
  // The frame's title changes with the language, so the sheet has to be looked up again under its
  // English name.
  const sheet = page.frame('Café invoice template')
  await sheet.see('253.00 SAR')
  expect(await page.evaluate('frames[0].getComputedStyle(frames[0].document.body).direction')).toBe('ltr')

  await sheet.type('Table', '')
  await page.choose('combobox', 'Order type', 'takeaway')
  await sheet.see('Takeaway')
  // An emptied field is gone once the document has been rebuilt, here after the change of order
  // type.
  expect(await sheet.fields()).not.toHaveProperty('Table')
  await page.click('button', '+ Table')
  await sheet.see('Table')
  // Goes to the row just brought back, without a click; the final check expects T-7 there.
  await page.press('7')

  await page.click('button', 'Standard B2B')
  await page.see('standard invoice blocked')
  await page.typeByHand(...'300000000000003')
  await page.click('button', '+ Buyer address')
  // Waits for the new row before typing, as keys sent earlier could go to the document about to be
  // replaced.
  await expect.poll(() => sheet.fields()).toHaveProperty('Buyer address', '…')
  await page.press(...'Jeddah')
  expect(await sheet.fields()).toMatchObject({
    Table: 'T-7',
    'Buyer address': 'Jeddah',
    'Unit Price 1': '80',
  })

  await page.click('button', 'Save PDF')
  const dialog = await application.nextDialog()
  expect(basename(dialog.proposed ?? '')).toBe('cafe-preview-DEMO-CAFE-01.pdf')
  dialog.cancel()
  await page.see('Save cancelled')
})
