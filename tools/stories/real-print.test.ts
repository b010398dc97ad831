/*
 * Sells three times with automatic printing on, and reads the PDFs that a test CUPS server
 * receives. The first two sales give jobs 0 and 1 at the till, and the preview of the second gives
 * job 2 at the office. The third sale is made after the till's queue is deleted and must add no
 * job. Jobs are picked by their position, so each step waits for its exact count before the next
 * one prints.
 */
import { expect, test } from 'vitest'
import { receipts } from '#common/documents/labels.ts'
import { settlementTexts } from '#common/documents/settled-amounts.ts'
import { labelOf } from '#contract/messages/message.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { startTestCups } from '#host/printing/test-cups.ts'
import { fontsOf, lineWith, pagesOf } from '#host/printing/test-pdf.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { chooseCustomer, scan, sellForCash } from '../window/at-the-register.ts'
import type { Page } from '../window/page.ts'
import { COMPANY, enrolCustomers } from '../window/shop-sales.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'
import { testsWindows } from '../wine/windows-command.ts'

const MILK = '6281000000010'
const OTHER_GOODS = ['6281000000011', '6281000000012', '6281000000014']

// what Windows prints are pictures: see paper-from-windows.test.ts
test.skipIf(testsWindows)(
  'each sale comes out of the named printer by itself, says what was paid, and stands when that printer is gone',
  async () => {
    await using cups = await startTestCups({ Office: 'Office laser', Till: 'طابعة الكاشير' })
    await using application = await startApplication({
      folder: temporaryFolder(),
      track: 'retail',
      environment: cups.environment,
    })
    const { page } = application
    await employ(page)
    await signIn(page)
    await stockShelves(page)
    await enrolCustomers(page)
    // The two copies travel as a number within one job, so they don't double the job counts below.
    const settings = {
      thermalPrinterName: 'Till',
      a4PrinterName: 'Office',
      copies: 2,
      autoPrintOnComplete: true,
    }
    await page.evaluate(`desktopApi.printing.updateSettings(${JSON.stringify(settings)})`)
    await page.click('button', getShellRoute('register').label.ar)

    await sellForCash(page, [MILK], '6.50')
    await expect.poll(() => cups.jobs().length).toBe(1)
    await sellOnAccount(page)
    await expect.poll(() => cups.jobs().length).toBe(2)
    const lengths = cups.jobs().map(({ queue, copies, options, pdf }, index) => {
      const pages = pagesOf(pdf)
      expect({ queue, copies }).toEqual({ queue: 'Till', copies: 2 })
      // Matching an array of one page also proves that the receipt isn't split. Index 0 belongs to
      // INV-000001, index 1 to INV-000002.
      expect(pages).toMatchObject([{ widthMm: 80, text: expect.stringContaining(`INV-00000${index + 1}`) }])
      expect(pages[0]?.tailMm).toBeLessThan(10)
      // The paper asked for must be as long as the page itself: a page of 143 mm needs
      // Custom.80x143mm.
      expect(options).toContain(`media=Custom.80x${pages[0]?.heightMm}mm`)
      expect(fontsOf(pdf)).toContain('IBMPlexSansArabic-Regular')
      return pages[0]?.heightMm ?? 0
    })
    // The second sale has more lines, so its roll must be over 20 mm longer; a fixed length would
    // fail here.
    expect(lengths[1]).toBeGreaterThan((lengths[0] ?? 0) + 20)

    await printTaxInvoice(page)
    await expect.poll(() => cups.jobs().length).toBe(3)
    expect(cups.jobs()[2]).toMatchObject({ queue: 'Office', options: expect.arrayContaining(['media=A4']) })
    // Leaves out the cash sale. The other two jobs are the receipt and the invoice of the same
    // sale on account, so both must state the same amounts.
    for (const { pdf } of cups.jobs().slice(1)) {
      expect(lineWith(receipts.paid.ar, pdf)).toContain('20.00')
      expect(lineWith(settlementTexts.onAccount.ar, pdf)).toContain('50.45')
    }

    await cups.administer('lpadmin', '-x', 'Till')
    await sellForCash(page, [MILK], '6.50')
    await page.see(labelOf(printingMessages.printerMissing, 'Till').ar)
    // The newest sale comes first. The empty objects match anything, but they fix the number of
    // sales at three.
    expect(await page.evaluate('desktopApi.sales.listInvoices({})')).toMatchObject({
      items: [{ invoiceNumber: 'INV-000003' }, {}, {}],
    })
    // Checked after the message about the missing printer is shown, so a job sent to another
    // printer instead would count here.
    expect(cups.jobs()).toHaveLength(3)
  },
)

/** A company pays 20.00 of 70.45 at once. */
async function sellOnAccount(page: Page): Promise<void> {
  // Four times the milk at 6.50 makes 26.00, and the other goods bring the total to 70.45.
  await page.press(...[MILK, MILK, MILK, MILK, ...OTHER_GOODS].flatMap(scan))
  await page.click('button', common.credit.ar)
  await chooseCustomer(page, COMPANY)
  await page.press('F4')
  const dialog = page.within('dialog', payment.completePayment.ar)
  await dialog.type('textbox', payment.amountReceived.ar, '20')
  // 70.45 less 20.00 leaves 50.45. Seeing it proves that the typed amount has been taken in before
  // Enter completes the sale.
  await dialog.see('50.45')
  await page.press('Enter')
  await page.gone(payment.completePayment.ar)
}

/** Of the last sale, on the office's printer. */
async function printTaxInvoice(page: Page): Promise<void> {
  await page.click('button', common.preview.ar)
  const preview = page.within('dialog', printing.receiptPreview.ar)
  // The format has to be chosen before printing, as it decides which of the two printers gets the
  // job.
  await preview.click('button', common.a4.ar)
  await preview.click('button', printing.printReceipt.ar)
  await page.gone(printing.receiptPreview.ar)
}
