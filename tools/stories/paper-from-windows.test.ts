/*
 * Drives the application against a test CUPS server with four queues, and compares what arrives
 * there with a drawing of the same documents by the sample printer. One sale feeds it all: its
 * receipt is job 0 and its invoice job 1. After the comparison come printers whose port asks for a
 * file, a printer that is removed and a job that fails. The order matters, since each expected job
 * count includes the jobs of the steps before.
 */
import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'
import { startTestCups } from '#host/printing/test-cups.ts'
import { pagesOf } from '#host/printing/test-pdf.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { drawJob } from '../paper/draw-job.ts'
import { differingInk } from '../paper/same-ink.ts'
import { openSamplePrinter } from '../paper/sample-printer.ts'
import { qrCodeOn } from '../paper/scan-qr.ts'
import { startApplication } from '../window/application.ts'
import { sellForCash } from '../window/at-the-register.ts'
import { stockedShop } from '../window/small-shop.ts'
import { testsWindows, windowsCommand } from '../wine/windows-command.ts'

const DPI = 300
const DOTS_PER_MM = DPI / 25.4
const MILK = '6281000000010'

test.runIf(testsWindows)('Windows prints the same receipt and the same invoice as Linux', async () => {
  await using cups = await startTestCups({
    Office: 'Office laser',
    Till: 'طابعة الكاشير',
    Print_to_PDF: '',
    Plain: '',
  })
  const folder = temporaryFolder()
  await using application = await startApplication({
    folder,
    track: 'retail',
    environment: cups.environment,
  })
  const page = await stockedShop(application)
  // Turns a call into source text for the page, so a request may hold only what JSON can carry.
  const call = <Result = unknown>(operation: string, request: object): Promise<Result> =>
    page.evaluate<Result>(`desktopApi.${operation}(${JSON.stringify(request)})`)
  await call('printing.updateCompany', { name: 'بقالة الوادي', vatNumber: '300000000000003' })
  await call('printing.updateSettings', { thermalPrinterName: 'Till', autoPrintOnComplete: true })
  await page.click('button', getShellRoute('register').label.ar)
  // Automatic printing is on, so the sale itself sends job 0.
  await sellForCash(page, [MILK], '6.50')
  await expect.poll(() => cups.jobs().length).toBe(1)

  const { items } = await call<{ items: { id: string }[] }>('sales.listInvoices', {})
  const saleId = items[0]?.id
  // no printer is named for invoices, so Windows asks
  const printing = call('printing.printReceipt', { saleId, format: 'a4', direction: 'rtl' })
  ;(await application.nextDialog()).accept()
  // Awaited only now, because the call stays open while Windows asks; awaiting it before the
  // dialog is accepted would wait forever.
  await printing
  await expect.poll(() => cups.jobs().length).toBe(2)
  // This order lets the loop below take job 0 for the thermal receipt and job 1 for the A4
  // invoice.
  expect(cups.jobs().map(({ queue }) => queue)).toEqual(['Till', 'Office'])

  await using linux = openSamplePrinter()
  for (const [index, format] of ['thermal', 'a4'].entries()) {
    const request = { saleId, format, direction: 'rtl' }
    const { html } = await call<{ html: string }>('printing.previewReceipt', request)
    const pdf = await linux.printHtml(html, format === 'a4' ? format : 80)
    const fromLinux = drawJob(pdf, DPI)
    // Both jobs are known to exist by now; the empty buffer only satisfies the type of the indexed
    // read.
    const job = cups.jobs()[index]?.pdf ?? Buffer.alloc(0)
    const fromWindows = drawJob(job, DPI)
    // The sizes may differ by less than a millimetre, which at 300 DPI is about 11.8 dots: 11
    // pass, 12 fail.
    expect(Math.abs(fromWindows.width - fromLinux.width)).toBeLessThan(DOTS_PER_MM)
    expect(Math.abs(fromWindows.height - fromLinux.height)).toBeLessThan(DOTS_PER_MM)
    expect(differingInk(fromWindows, fromLinux)).toBeLessThan(0.002)
    expect(qrCodeOn(job)).toBe(qrCodeOn(pdf))
  }

  await Promise.all([changePort('Print_to_PDF', 'PORTPROMPT:'), changePort('Plain', 'FILE:')])
  // With a printer named for invoices, the next dialog asks for the file and no longer for the
  // printer.
  await call('printing.updateSettings', { a4PrinterName: 'Print_to_PDF' })
  const saving = call('printing.printReceipt', { saleId, format: 'a4', direction: 'rtl' })
  const fileDialog = await application.nextDialog()
  expect(fileDialog.proposed).toBe('INV-000001.pdf')
  // the receipt of the next sale doesn't wait for it
  await call('printing.printReceipt', { saleId, format: 'thermal' })
  // The third job has to arrive while the file dialog is still open; accepting the file first
  // would prove nothing about waiting.
  await expect.poll(() => cups.jobs().length).toBe(3)
  const file = join(folder, 'فاتورة.pdf')
  fileDialog.accept(file)
  await saving
  expect(pagesOf(readFileSync(file))).toMatchObject([{ text: expect.stringContaining('INV-000001') }])

  // Deletes the queue while the settings still name it, so the error must say which printer is
  // gone.
  await cups.administer('lpadmin', '-x', 'Till')
  await expect(call('printing.printReceipt', { saleId, format: 'thermal' })).rejects.toThrow('Till')

  // Wine itself asks here, as a driver would; it takes "Cancel" for a file without a name
  await call('printing.updateSettings', { thermalPrinterName: 'Plain' })
  // The expectation is attached before the dialog fails, so that the rejection finds a handler and
  // isn't reported as unhandled.
  const broken = expect(call('printing.printReceipt', { saleId, format: 'thermal' })).rejects.toThrow(
    'did not take the print job',
  )
  ;(await application.nextDialog()).fail()
  await broken
})

/** On these two ports, Windows asks for a file at each job. */
async function changePort(printer: string, port: 'PORTPROMPT:' | 'FILE:'): Promise<void> {
  const key = `HKLM\\System\\CurrentControlSet\\Control\\Print\\Printers\\${printer}`
  // The program is split off because execFile takes it apart from its arguments. The last one, -f,
  // overwrites the present port without a question that nobody could answer here.
  const [program = '', ...args] = windowsCommand(['reg', 'add', key, '-v', 'Port', '-d', port, '-f'])
  await promisify(execFile)(program, args)
}
