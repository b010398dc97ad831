import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { register } from '#renderer/sales/register/register-labels.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { chooseRetail, employ, signIn } from '../window/small-shop.ts'
import { type Figure, median } from './figure.ts'
import { openRoute } from './press-button.ts'

const LINES = 100
const SCANS = 21
const BETWEEN_KEYS_MS = 5
const BETWEEN_SCANS_MS = 100

/** As the owner, whose rows have a discount field too, and so are the heaviest. */
export async function measureScanToLine(): Promise<Figure> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  try {
    await using application = await startApplication({ folder })
    const page = await chooseRetail(application)
    await employ(page)
    await signIn(page)
    const barcodes = await page.evaluate<string[]>(`(${createProducts})(${LINES + SCANS})`)
    await openRoute(page, 'register')
    await page.see(register.waitingForInput.ar)

    const times: number[] = []
    for (const [count, barcode] of barcodes.entries()) times.push(await timeScan(page, barcode, count + 1))
    return {
      name: `from a scan's last key to its painted line, with ${LINES} lines in the cart`,
      measured: median(times.slice(LINES)),
      against: median(times.slice(0, SCANS)),
      reference: 'the first lines of a cart',
      unit: 'ms',
      aim: { value: 50 },
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

async function timeScan(page: Page, barcode: string, lineCount: number): Promise<number> {
  await delay(BETWEEN_SCANS_MS)
  await page.evaluate(`(${watchScan})(${lineCount})`)
  // a scanner doesn't wait for the page: if that falls behind, the Enter's wait counts too
  const struck: Promise<void>[] = []
  for (const key of [...barcode, 'Enter']) {
    struck.push(page.press(key))
    await delay(BETWEEN_KEYS_MS)
  }
  await Promise.all(struck)
  return await page.evaluate('painted')
}

// these functions are serialized and run in the page, so they must not use outer variables

/**
 * Times from the Enter key's own timestamp until the frame that holds the new line has been painted. The register keeps
 * a scan's keys from everybody else, but not their release, which follows at once.
 */
function watchScan(lineCount: number): void {
  const painted = new Promise<number>((resolve, reject) => {
    let struckAt = Number.NaN
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Enter') struckAt = event.timeStamp
    }
    addEventListener('keyup', onKey, { capture: true })
    const rows = new MutationObserver(() => {
      if (document.querySelectorAll('main tbody tr').length < lineCount) return
      rows.disconnect()
      // a task posted from a frame's callback runs after that frame's layout and paint
      requestAnimationFrame(() =>
        setTimeout(() => {
          removeEventListener('keyup', onKey, { capture: true })
          resolve(performance.now() - struckAt)
        }),
      )
    })
    rows.observe(document.body, { childList: true, subtree: true })
    setTimeout(() => reject(new Error(`The line ${lineCount} never showed`)), 30_000)
  })
  Object.assign(globalThis, { painted })
}

async function createProducts(count: number): Promise<string[]> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const [unit] = await desktopApi.units.list({})
  const barcodes = Array.from({ length: count }, (_, index) => `6291${String(index).padStart(9, '0')}`)
  for (const [index, barcode] of barcodes.entries())
    await desktopApi.products.create({
      sku: `SKU-${index}`,
      name: `Full cream milk ${index}`,
      nameAr: `حليب كامل الدسم ${index}`,
      unitId: unit?.id ?? '',
      purchasePrice: 1,
      sellingPrice: 2.5 + index,
      initialStock: 10,
      barcodes: [{ barcode, isPrimary: true }],
    })
  return barcodes
}
