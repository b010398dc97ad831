import type { Page } from '../window/page.ts'
import { type Figure, median } from './figure.ts'

/**
 * Does the work while the page scans every 5 ms; unless a barcode is given, the small shop's milk. A wait begins
 * when its scan is due, so that a page too busy to send it counts like a service too busy to answer.
 */
export async function whileScanning(
  page: Page,
  what: string,
  work: () => Promise<unknown>,
  barcode = '6281000000010',
): Promise<Figure> {
  await page.evaluate(`(${startScanning})('${barcode}')`)
  await work()
  const waits = await page.evaluate<number[]>('stopScanning()')
  return {
    name: `the longest wait of a scan while ${what}`,
    measured: Math.max(...waits),
    against: median(waits),
    reference: 'the median wait',
    unit: 'ms',
    aim: { value: 100 },
  }
}

/** Serialized and run in the page, so it must not use outer variables. */
function startScanning(barcode: string): void {
  let isRunning = true
  async function scan(): Promise<number[]> {
    const waits: number[] = []
    for (let due = performance.now(); ; ) {
      const found = await desktopApi?.products.findByBarcode(barcode)
      if (!found) throw new Error('The scan found nothing')
      waits.push(performance.now() - due)
      if (!isRunning) return waits
      due = performance.now() + 5
      await new Promise(resolve => setTimeout(resolve, 5))
    }
  }
  const scanned = scan()
  function stopScanning(): Promise<number[]> {
    isRunning = false
    return scanned
  }
  Object.assign(globalThis, { stopScanning })
}
