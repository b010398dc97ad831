/*
 * Measures the procurement report and the returns screen in a shop filled for the purpose. One
 * start of the application buys the documents, SQL on the file then adds the earlier years, and
 * two further starts take the measurements. Each measurement runs while goods are scanned, and
 * reports the scans beside its own figures.
 */
import type { RunningApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { flushToDisk } from './bench-shop.ts'
import type { InstalledShop } from './big-shop-window.ts'
import { timesOf } from './compare.ts'
import { type Figure, median } from './figure.ts'
import { watchGrowth } from './memory.ts'
import { addEarlierYears, BOUGHT, buyForAYear } from './past-purchases.ts'
import { productBarcode } from './sample-products.ts'
import { whileScanning } from './scanning.ts'

const BARCODE = productBarcode(0)

/** The real application on a copy of the big shop, with ten years of purchases and returns. */
export async function measureReportAndReturns({ file, afterAStart }: InstalledShop): Promise<Figure[]> {
  // Taken before the first purchase, so that the report covers just what this run buys. The copies
  // for earlier years are dated before it and stay out.
  const from = new Date().toISOString()
  await afterAStart(({ page }) => buyForAYear(page))
  addEarlierYears(file)
  flushToDisk(file)
  return [
    ...(await afterAStart(application => measureReport(application, from))),
    ...(await afterAStart(({ page }) => measureReturns(page))),
  ]
}

async function measureReport({ page, processId }: RunningApplication, from: string): Promise<Figure[]> {
  async function report(): Promise<void> {
    // The first section is skipped; the second and third are counted as documents and lines.
    const [, documents, lines] = await page.evaluate<number[]>(`
      desktopApi.purchases.exportData(${JSON.stringify({ from, to: new Date().toISOString() })})
        .then(({ sections }) => sections.map(({ rows }) => rows.length))`)
    // Returns count as documents too, and have as many lines as their purchases: 4,500 + 500
    // documents, with 50,000 lines. A report over anything else would make the time meaningless.
    if (documents !== BOUGHT.documents || lines !== BOUGHT.documents * BOUGHT.linesEach)
      throw new Error(`The report has ${documents} documents and ${lines} lines`)
  }
  using growth = watchGrowth(processId)
  const start = performance.now()
  const scans = await whileScanning(page, 'it is built and sent', report, BARCODE)
  const seconds = (performance.now() - start) / 1000
  const name = 'the procurement report over 5,000 documents of 10 lines'
  return [{ name, measured: seconds, unit: 's' }, scans, growth.figure()]
}

/**
 * The keys become the figures' names, and the values are calls on `desktopApi.returns`. The 45,000
 * purchases are the 4,500 bought, times ten years. The suffix -9 is the one that `addEarlierYears`
 * gives to its oldest copies.
 */
const RETURNS_REQUESTS = {
  'the history of ten years of returns': 'list({ pageSize: 50 })',
  'its page 500': 'list({ page: 500, pageSize: 50 })',
  'its search for one digit': `list({ search: '1', pageSize: 50 })`,
  'its search for a supplier': `list({ search: 'مورد 198', pageSize: 50 })`,
  'its four figures': 'report()',
  'the search for one of 45,000 purchases': `searchPurchases({ search: '000012-9' })`,
}

async function measureReturns(page: Page): Promise<Figure[]> {
  const figures: Figure[] = []
  // Returns nothing but fills `figures`, which is complete only once `whileScanning` has been
  // awaited.
  async function browse(): Promise<void> {
    for (const [name, request] of Object.entries(RETURNS_REQUESTS)) {
      async function ask(): Promise<void> {
        // Reduces three shapes of answer to one number: a report's count, the length of `items`,
        // or the length of a bare array.
        const found = await page.evaluate<number>(
          `desktopApi.returns.${request}.then(answer => answer.saleReturnCount ?? (answer.items ?? answer).length)`,
        )
        // Zero counts as a failure, since an empty answer would be timed as if it were a real one.
        if (!found) throw new Error(`${request} found nothing`)
      }
      figures.push({ name, measured: median(await timesOf(ask, 0, 11)), unit: 'ms', aim: { value: 50 } })
    }
  }
  const scans = await whileScanning(page, 'the returns screen asks for these', browse, BARCODE)
  return [...figures, scans]
}
