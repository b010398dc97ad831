/*
 * Follows printing through the dialogs of the desktop window and of a browser, with settings that
 * name a printer nobody has. That makes each attempt on the desktop end in a message, while the
 * sale must stand. In the browser, a recorder takes the place of the print dialog and keeps what
 * it was given. The helpers at the end run inside the page, so they reach the test only through
 * what evaluate returns, and the recorder also through an array on window.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { formMessages } from '#contract/messages/form-messages.ts'
import type { PrintingConfig } from '#contract/printing.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { scan, sellForCash } from '../window/at-the-register.ts'
import { goTo } from '../window/go-to.ts'
import { ADMINISTRATOR, startHostedShop } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'
import { COMPANY, COMPANY_INVOICE, tradeForADay } from '../window/shop-sales.ts'
import { signIn, stockedShop, stockShelves } from '../window/small-shop.ts'
import { shownPath } from '../wine/windows-command.ts'

const MILK = '6281000000010'
const REGISTRATION = { vatNumber: '300000000000003', crNumber: '1010101010', postalCode: '12214' }
const NO_SUCH_PRINTER = 'Unplugged_Printer'

test('an owner sets up printing, and a sale stands when its printer is missing', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const page = await stockedShop(application)
  await configure(page)
  // The rest of the story has to work in a window of this size, dialogs included.
  await page.resize(960, 640)
  await goTo(page, 'register')

  await page.click('button', printing.printing.ar)
  // Used again at the end, after the dialog has been closed and reopened, so it describes where to
  // look and isn't tied to one element.
  const settings = page.within('dialog', printing.printerSettingsTitle.ar)
  await settings.see(NO_SUCH_PRINTER)
  await settings.type('textbox', printing.displayName.ar, 'بقالة الوادي')
  // An empty width must be refused on saving, with the dialog left open for a correction.
  await settings.type('textbox', printing.thermalWidth.ar, '')
  await settings.click('button', printing.saveSettings.ar)
  await settings.see(formMessages.paperWidth.ar)
  // These are the Arabic digits for 58, and the stored setting below must be the number 58.
  await settings.type('textbox', printing.thermalWidth.ar, '٥٨')
  await settings.click('checkbox', `${printing.autoPrint.ar} ${printing.autoPrintHint.ar}`)
  await settings.click('button', printing.testPrint.ar)
  await settings.within('alert', NO_SUCH_PRINTER).see(NO_SUCH_PRINTER)
  await settings.click('button', printing.saveSettings.ar)
  await page.gone(printing.printerSettingsTitle.ar)
  // Only the name was typed, so the registration numbers from configure must have survived the
  // saving of the form.
  expect(await configOf(page)).toMatchObject({
    company: { name: 'بقالة الوادي', ...REGISTRATION },
    settings: { thermalPrinterName: NO_SUCH_PRINTER, thermalPaperWidthMm: 58, autoPrintOnComplete: true },
  })

  await sellMilk(page, 'INV-000001')
  await page.see(NO_SUCH_PRINTER)
  // A scan must reach the cart while the message is open, and must not close the message, which
  // still names the sale it belongs to.
  await page.press(...scan(MILK))
  await page.within('status', common.total.ar).see('6.50')
  await page.within('alert', NO_SUCH_PRINTER).see('INV-000001')
  await page.press('Escape')
  await page.gone(NO_SUCH_PRINTER)
  await page.click('button', printing.reprint.ar)
  await page.see(NO_SUCH_PRINTER)

  await page.click('button', common.preview.ar)
  const preview = page.within('dialog', printing.receiptPreview.ar)
  const receipt = { text: expect.stringContaining('بقالة الوادي'), hasArabicFont: true, isWhole: true }
  // Polled because the frame gives nothing until its document is loaded and visible.
  await expect.poll(() => shownIn(page)).toEqual({ ...receipt, widthMm: 58 })
  await page.press(...scan(MILK)) // must not reach the cart
  await preview.click('button', common.a4.ar)
  await expect.poll(() => shownIn(page)).toEqual({ ...receipt, widthMm: 210 })
  await page.press('Escape')
  await page.gone(printing.receiptPreview.ar)
  await page.press(...scan(MILK))
  // Two milks at 6.50: one scanned under the message, one just now. Had the scan during the
  // preview counted, this would be 19.50.
  await page.within('status', common.total.ar).see('13.00')

  await page.click('button', common.preview.ar)
  // The preview opens as A4 again, since that was the format chosen last.
  await expect.poll(() => shownIn(page)).toMatchObject({ widthMm: 210 })
  await preview.click('button', common.thermal.ar)
  await preview.click('button', printing.printReceipt.ar)
  await preview.see(NO_SUCH_PRINTER)

  // Huda may look at the settings but not change them: the values are shown, with no button to
  // save and no enabled field.
  await signIn(page, 'huda')
  await page.click('button', printing.printing.ar)
  await settings.see('بقالة الوادي')
  await settings.gone(printing.saveSettings.ar)
  expect(
    await page.evaluate(`document.querySelectorAll('[role=dialog] :is(input, select):enabled').length`),
  ).toBe(0)
})

test('invoices are saved as PDF, one or all that the filters find', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail' })
  const page = await stockedShop(application)
  await configure(page)
  await tradeForADay(page)
  await goTo(page, 'invoices')

  await page.click('button', COMPANY_INVOICE)
  const detail = page.within('dialog', `${invoices.invoice.ar} ${COMPANY_INVOICE}`)
  await detail.click('button', invoices.pdf.ar)
  const cancelled = await application.nextDialog()
  expect(cancelled.proposed).toContain(`invoice-${COMPANY_INVOICE}.pdf`)
  cancelled.cancel()
  await detail.see(invoices.saveCancelled.ar)
  // Saving must still work after a cancelled dialog, so the same button is tried again.
  await detail.click('button', invoices.pdf.ar)
  const single = join(folder, 'one.pdf')
  ;(await application.nextDialog()).accept(single)
  await detail.see(invoices.pdfSaved.ar + shownPath(single))
  expect(pagesOf(single)).toBe(1)

  await detail.click('button', invoices.previewTemplate.ar)
  await expect.poll(() => shownIn(page)).toMatchObject({ text: expect.stringContaining(COMPANY) })
  await page.press('Escape')
  await detail.click('button', invoices.print.ar)
  await detail.see(NO_SUCH_PRINTER)
  await page.press('Escape')

  await page.type('searchbox', invoices.search.ar, 'nobody')
  await page.see(invoices.noMatches.ar)
  // With nothing found, the answer must be a message and not a dialog for an empty file.
  await page.click('button', invoices.bundlePdf.ar)
  await page.within('alert', invoices.noMatches.ar).see(invoices.noMatches.ar)
  await page.type('searchbox', invoices.search.ar, COMPANY)
  // Waits until the new search has taken effect, or the bundle might be asked for with the old
  // filter.
  await page.gone(invoices.noMatches.ar)
  await page.click('button', invoices.bundlePdf.ar)
  await page.see(invoices.preparingPdf.ar)
  const bundle = join(folder, 'all.pdf')
  ;(await application.nextDialog()).accept(bundle)
  // The file is read right after this, so the test first waits for the button to carry its usual
  // label again.
  await page.see(invoices.bundlePdf.ar)
  expect(pagesOf(bundle)).toBe(3) // the company's sale, its return and its debit note
})

test('a browser keeps the settings through a failed load, and prints a roll as long as the receipt', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser
  await page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await page.press('Enter')
  await page.find('button', getShellRoute('register').label.ar)
  await stockShelves(page)
  await configure(page)
  // Has to come before the first sale, because the recorder only sees frames that load after it is
  // installed.
  await page.evaluate(`(${recordPrints})()`)
  await goTo(page, 'register')

  // Set up right before the click, since the next request for the settings uses up the failure,
  // whoever makes it.
  await page.evaluate(`(${failNextConfig})()`)
  await page.click('button', printing.printing.ar)
  const settings = page.within('dialog', printing.printerSettingsTitle.ar)
  await settings.find('button', common.retry.ar)
  // After a failed load the form doesn't hold the stored values, and saving it could overwrite
  // them. The check below finds them kept.
  expect(await page.evaluate(`document.querySelector('[type=submit]').ariaDisabled`)).toBe('true')
  await settings.click('button', common.retry.ar)
  await settings.click('checkbox', `${printing.autoPrint.ar} ${printing.autoPrintHint.ar}`)
  await settings.click('button', printing.saveSettings.ar)
  await page.gone(printing.printerSettingsTitle.ar)
  expect(await configOf(page)).toMatchObject({
    company: REGISTRATION,
    settings: { thermalPrinterName: NO_SUCH_PRINTER, autoPrintOnComplete: true },
  })

  const prints = () => page.evaluate<Print[]>('prints')
  await sellMilk(page, 'INV-000001')
  await expect.poll(prints).toHaveLength(1)
  await sellMilk(page, 'INV-000002') // the frame hasn't kept the focus
  await expect.poll(prints).toHaveLength(2)
  await page.click('button', common.preview.ar)
  await expect.poll(() => shownIn(page)).toMatchObject({ hasArabicFont: true, isWhole: true })
  // A CSS inch has 96 pixels and 25.4 mm, so a frame 480 pixels high stands for 127 mm.
  const shownMm = await page.evaluate<number>(
    `document.querySelector('[role=dialog] iframe').offsetHeight * 25.4 / 96`,
  )
  await page.click('button', common.a4.ar)
  await page.click('button', printing.printReceipt.ar)
  await page.gone(printing.receiptPreview.ar)

  // The first print belongs to INV-000001 and is skipped; the roll is the second sale, the sheet
  // its A4 print from the preview.
  const [, roll, sheet] = await prints()
  expect(roll).toEqual({
    text: expect.stringContaining('INV-000002'),
    size: expect.stringMatching(/^80mm \d+mm$/),
    hasFonts: true,
  })
  // From "80mm 131mm" this takes 131. If the preview is 129.2 mm high, 1.8 mm are spare. The page
  // must be longer than the receipt, or its end would go to a second page, but by less than 3 mm,
  // to waste no paper.
  const spareMm = Number.parseInt(roll?.size.slice('80mm '.length) ?? '', 10) - shownMm
  expect(spareMm).toBeGreaterThan(0)
  expect(spareMm).toBeLessThan(3)
  expect(sheet).toMatchObject({ size: 'a4', hasFonts: true })

  await page.click('button', payment.viewInvoice.ar)
  await page.find('button', invoices.print.ar)
  // The button found just before proves that the invoice is open; otherwise the absence of PDF
  // would mean nothing.
  await page.gone('PDF')
  await page.press('Escape')
  await page.find('button', invoices.showSaved.ar)
  await page.gone(invoices.exportExcel.ar)
  await page.gone(invoices.design.ar) // this shop hasn't chosen its business, so there is no design to show
})

/**
 * Goes through desktopApi and not the dialog, so someone must be signed in already. The name is a
 * filler that the first story replaces by typing.
 */
async function configure(page: Page): Promise<void> {
  await page.evaluate(
    `desktopApi.printing.updateCompany(${JSON.stringify({ name: 'Shop', ...REGISTRATION })})`,
  )
  await page.evaluate(`desktopApi.printing.updateSettings({ thermalPrinterName: '${NO_SUCH_PRINTER}' })`)
}

/**
 * Waits for the number, so that the next step starts only when the sale is complete.
 */
async function sellMilk(page: Page, invoiceNumber: string): Promise<void> {
  await sellForCash(page, [MILK], '6.50')
  await page.see(invoiceNumber)
}

const configOf = (page: Page) => page.evaluate<PrintingConfig>('desktopApi.printing.getConfig()')
const shownIn = (page: Page) => page.evaluate(`(${shownDocument})()`)
/**
 * Counts the page objects in the raw PDF. The word boundary keeps out the "/Type /Pages" nodes,
 * and latin1 turns each byte into one character, so binary parts do no harm. It needs page objects
 * that aren't compressed, and gives undefined when there are none.
 */
const pagesOf = (file: string) => readFileSync(file, 'latin1').match(/\/Type\s*\/Page\b/g)?.length

// these functions are serialized and run in the page, so they must not use outer variables

function shownDocument() {
  const frame = document.querySelector<HTMLIFrameElement>('[role=dialog] iframe')
  const shown = frame?.contentDocument
  // Undefined means "not yet" to the polls. A frame hidden by its visibility style counts as not
  // shown, too.
  if (!frame || !shown?.body || !frame.checkVisibility({ visibilityProperty: true })) return undefined
  // Measured in the frame's own coordinates, which is why the edges are compared with the frame's
  // offset size and not with its place on the screen.
  const { right, bottom, left } = shown.body.getBoundingClientRect()
  const room = frame.parentElement?.getBoundingClientRect().width ?? 0
  // The offset width ignores CSS transforms: an A4 sheet is 794 pixels wide, or 210 mm, even when
  // it is drawn smaller. The bounding rectangle has the drawn width, and that one must fit the
  // room, give or take a pixel for rounding.
  return {
    text: shown.body.textContent,
    widthMm: Math.round((frame.offsetWidth * 25.4) / 96),
    // the printer's boldest weight too, or lines would break elsewhere than on paper
    hasArabicFont: ['400', '700'].every(weight =>
      [...shown.fonts].some(
        face => face.status === 'loaded' && face.weight === weight && face.unicodeRange.includes('U+600'),
      ),
    ),
    isWhole:
      left >= 0 &&
      right <= frame.offsetWidth &&
      bottom <= frame.offsetHeight &&
      frame.getBoundingClientRect().width <= room + 1,
  }
}

/**
 * One call of print, as plain data, because it has to pass from the page to the test.
 */
interface Print {
  readonly text: string
  /** The page size that the browser has accepted. */
  readonly size: string
  /**
   * Needs a loaded face as well as a settled font set, since a set with nothing to load also
   * reports "loaded".
   */
  readonly hasFonts: boolean
}

/** Stands in for the browser's print dialog, and notes what it would have been given. */
function recordPrints(): void {
  // The listener and window share this one array, so later prints show up in it.
  const prints: Print[] = []
  Object.assign(window, { prints })
  const replaceDialog = ({ target }: Event) => {
    const frame = target instanceof HTMLIFrameElement && target.contentWindow
    if (!frame) return
    // Set anew at each load, because a frame that loads another document gets a fresh window with
    // the browser's own print. The document is read when print is called, not at the load.
    frame.print = () => {
      const { styleSheets, body, fonts } = frame.document
      const rules = [...styleSheets].flatMap(sheet => [...sheet.cssRules]).map(rule => rule.cssText)
      prints.push({
        text: body.textContent,
        size: rules.flatMap(rule => /^@page.*\bsize: (.*?);/.exec(rule)?.[1] ?? []).at(-1) ?? '',
        hasFonts: fonts.status === 'loaded' && [...fonts].some(face => face.status === 'loaded'),
      })
    }
  }
  // Load events don't bubble, so only a capturing listener on the document hears those of the
  // frames.
  document.addEventListener('load', replaceDialog, true)
}

/**
 * Puts the real method back before it rejects, so exactly one call fails and the retry gets an
 * answer. This works as long as callers look the method up on the printing object at each call.
 */
function failNextConfig(): void {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { printing } = desktopApi
  const { getConfig } = printing
  printing.getConfig = () => {
    printing.getConfig = getConfig
    return Promise.reject(new Error('No answer'))
  }
}
