/*
 * Imports a generated CSV of 40,000 products through the shop's request channel while a loop looks
 * up barcodes beside it. The loop shares `isRunning`, `peak` and `waits` with the import, and
 * yields both the memory peak and the delay that a till would feel.
 */
import type { ProductImportExecuteResult } from '#contract/product-import.ts'
import type { BenchShop } from './bench-shop.ts'
import { type Figure, median } from './figure.ts'
import { productName } from './sample-products.ts'

const IMPORTED = 40_000

/** Imports a file while barcode scans keep running. */
export async function measureImport(shop: BenchShop, barcodes: readonly string[]): Promise<Figure[]> {
  const lines = Array.from(
    { length: IMPORTED },
    (_, i) => `IMPORT-${i},${productName(i)},pc,4.00,8.00,IMP${i},5,Category ${i % 40},Brand ${i % 60}`,
  )
  const header = 'sku,name,unit,purchasePrice,sellingPrice,barcode,initialStock,category,brand'
  const file = {
    fileName: 'import.csv',
    mimeType: 'text/csv',
    dataBase64: Buffer.from([header, ...lines].join('\n')).toString('base64'),
  }
  // `gc` exists when Node runs with --expose-gc; the call keeps garbage from building the file out
  // of the memory baseline.
  globalThis.gc?.()
  const memoryBefore = megabytes()
  let peak = memoryBefore
  let isRunning = true
  const waits: number[] = []
  const scans = (async () => {
    while (isRunning) {
      // Counting from the moment the scan was due includes a late timer: if the event loop is
      // blocked for 30 ms, the wait shows it even when the lookup itself is quick.
      const due = performance.now() + 5
      await new Promise(resolve => setTimeout(resolve, 5))
      await shop.request('products:find-by-barcode', barcodes[waits.length % barcodes.length])
      waits.push(performance.now() - due)
      peak = Math.max(peak, megabytes())
    }
  })()
  const start = performance.now()
  const { created } = await shop.request<ProductImportExecuteResult>('products:import-execute', { file })
  const seconds = (performance.now() - start) / 1000
  // The flag lets the loop end after its current scan, and awaiting it puts that last wait into
  // the figures.
  isRunning = false
  await scans
  if (created !== IMPORTED) throw new Error(`Only ${created} of ${IMPORTED} rows were imported`)
  return [
    {
      name: `importing ${IMPORTED} rows while a till scans`,
      measured: IMPORTED / seconds,
      unit: 'rows a second',
    },
    {
      name: 'memory at the peak of the import',
      measured: peak,
      against: memoryBefore,
      reference: 'before it',
      unit: 'MB',
    },
    {
      name: 'the longest wait of a scan during the import',
      measured: Math.max(...waits),
      against: median(waits),
      reference: 'the median wait',
      unit: 'ms',
      aim: { value: 50 },
    },
  ]
}

const megabytes = (): number => process.memoryUsage.rss() / 1024 ** 2
