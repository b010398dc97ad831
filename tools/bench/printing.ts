/*
 * Measures two kinds of printing in one run of the application: single receipts sent to a test
 * print server, and all the invoices exported into one PDF. Both share the same shop, and the
 * sales made for the receipts count towards the invoices of the export. The shop must therefore be
 * stocked and given its logo and printer first, then the receipts are timed, then the remaining
 * sales are made, and the export comes last. Scans are measured alongside both.
 */
import { randomBytes } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { PNG } from 'pngjs'
import { startTestCups, type TestCups } from '#host/printing/test-cups.ts'
import { pagesOf } from '#host/printing/test-pdf.ts'
import { ensureCups } from '../cups.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import type { Page } from '../window/page.ts'
import { type Purchase, sell } from '../window/shop-sales.ts'
import { chooseRetail, employ, signIn, stockShelves } from '../window/small-shop.ts'
import { type Figure, median } from './figure.ts'
import { watchGrowth } from './memory.ts'
import { whileScanning } from './scanning.ts'

/**
 * The exact number of sales in the shop at the export, which `measureBundle` checks against the
 * PDF's pages.
 */
const INVOICES = 500
/**
 * Those after the first one, which is timed apart. An odd number gives the median a middle value.
 */
const RECEIPTS = 11
/** Shorter than any real customer, but long enough for the printing to have come to rest. */
const BETWEEN_SALES_MS = 1000
const PURCHASE: Purchase = {
  goods: { 'MILK-1L': 1, 'YOG-170': 1, LABNEH: 1, 'BUTTER-2': 1 },
  payments: [{ method: 'cash', amount: 50.95 }],
}

/** In the real application, with a real print server, and with nearly the largest logo that a shop can have. */
export async function measurePrinting(): Promise<Figure[]> {
  ensureCups()
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  try {
    // Both are disposed of on leaving the `try` block, the application before the print server,
    // and so before `finally` removes their folder.
    await using cups = await startTestCups({ Till: '' })
    await using application = await startApplication({ folder, environment: cups.environment })
    const page = await chooseRetail(application)
    await employ(page)
    await signIn(page)
    await stockShelves(page)
    // Base64 contains neither quotes nor backslashes, so the logo can stand inside a quoted
    // literal.
    await page.evaluate(`(${prepareShop})('${noisyLogo()}')`)
    const receipts = await measureReceipts(page, cups)
    // The receipts took RECEIPTS + 1 = 12 sales, so this makes the other 488 of the 500.
    for (let sold = RECEIPTS + 1; sold < INVOICES; sold++) await sell(page, PURCHASE)
    return [...receipts, ...(await measureBundle(application, page, join(folder, 'invoices.pdf')))]
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

async function measureReceipts(page: Page, cups: TestCups): Promise<Figure[]> {
  const times: number[] = []
  const scans = await whileScanning(page, 'receipts are printed', async () => {
    // Runs from 0 up to and including RECEIPTS: one cold receipt and eleven warm ones.
    for (let count = 0; count <= RECEIPTS; count++) {
      await delay(BETWEEN_SALES_MS)
      const saleId = await sell(page, PURCHASE)
      // Starts after the sale is complete, so the time of selling isn't included.
      const start = performance.now()
      await page.evaluate(`desktopApi.printing.printReceipt({ saleId: '${saleId}', direction: 'rtl' })`)
      times.push(performance.now() - start)
    }
  })
  // The timing ends when the application answers, so this confirms separately that the print
  // server has received a job for each receipt.
  await eventually(async () => {
    if (cups.jobs().length !== times.length) throw new NotYet('Not every receipt reached the printer')
  })
  const [first = Number.NaN, ...warm] = times
  const name = 'from a completed sale to its job handed to the printer'
  return [
    { name, measured: median(warm), unit: 'ms', aim: { value: 1000 } },
    { name: 'the same for the first receipt after a start', measured: first, unit: 'ms' },
    scans,
  ]
}

async function measureBundle(application: RunningApplication, page: Page, file: string): Promise<Figure[]> {
  using growth = watchGrowth(application.processId)
  const start = performance.now()
  // The export and the answer to its dialog have to run side by side: awaiting the export first
  // would leave nobody to accept the dialog. The time for accepting it is part of the measurement.
  const scans = await whileScanning(page, `${INVOICES} invoices go into one PDF`, () =>
    Promise.all([
      page.evaluate('desktopApi.printing.exportInvoicesPdf({})'),
      application.nextDialog().then(dialog => dialog.accept(file)),
    ]),
  )
  const seconds = (performance.now() - start) / 1000
  // One page per invoice is expected, so a missing sale or an invoice that spills onto a second
  // page stops the benchmark.
  const pages = pagesOf(readFileSync(file)).length
  if (pages !== INVOICES) throw new Error(`The PDF of ${INVOICES} invoices has ${pages} pages`)
  return [{ name: `${INVOICES} invoices in one PDF`, measured: seconds, unit: 's' }, scans, growth.figure()]
}

/** Noise can't be compressed: 1.9 million characters in Base64. */
function noisyLogo(): string {
  const picture = new PNG({ width: 690, height: 690 })
  // The buffer holds four bytes per pixel, but colour type 2 writes only three: 690 × 690 × 3 is
  // 1,428,300 bytes, and Base64 adds a third.
  picture.data = randomBytes(picture.data.length)
  return PNG.sync.write(picture, { colorType: 2 }).toString('base64')
}

/** Serialized and run in the page, so it must not use outer variables. */
async function prepareShop(logoData: string): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { inventory, printing, products } = desktopApi
  // Each of the 500 sales takes one of everything in its cart, so 1,000 pieces outlast them.
  for (const { id } of (await products.list({})).items)
    await inventory.receive({ productId: id, quantity: 1000, unitCost: 1 })
  const company = { name: 'بقالة الوادي', vatNumber: '300000000000003', logoMimeType: 'image/png', logoData }
  await printing.updateCompany(company)
  // Must be the name of the queue that `startTestCups` was given.
  await printing.updateSettings({ thermalPrinterName: 'Till' })
}
