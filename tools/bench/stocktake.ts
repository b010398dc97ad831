import { DatabaseSync } from 'node:sqlite'
import { setTimeout as delay } from 'node:timers/promises'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { inventory } from '#renderer/inventory/inventory-labels.ts'
import { counting } from '#renderer/inventory/stocktake/stocktake-labels.ts'
import { fill } from '#renderer/ui/language.ts'
import { eventually, NotYet } from '../window/eventually.ts'
import type { Page } from '../window/page.ts'
import type { InstalledShop } from './big-shop-window.ts'
import { type Figure, median } from './figure.ts'
import { openRoute, pressButton } from './press-button.ts'
import { productBarcode } from './sample-products.ts'
import { whileScanning } from './scanning.ts'

const LINES = 10_000
const STOCKTAKES = 12
const COUNTS = 100
const BETWEEN_COUNTS_MS = 50
const BARCODE = productBarcode(0)

/** The inventory screen in the real window of the big shop, which has had twelve full stocktakes. */
export async function measureStocktake({ file, afterAStart }: InstalledShop): Promise<Figure[]> {
  return await afterAStart(async ({ page }) => {
    await page.reload()
    for (let earlier = 0; earlier < STOCKTAKES; earlier++)
      await page.evaluate(`desktopApi.inventory.startStocktake({ label: 'Earlier' })
        .then(({ id }) => desktopApi.inventory.cancelStocktake(id)).then(() => {})`)
    await page.heldBytes() // clears up what their answers left, 200 MB, which would hold a later scan
    const loading = await whileScanning(
      page,
      'the inventory screen loads its lists',
      () => loadLists(page),
      BARCODE,
    )
    const id = await startCounting(page)
    const times: number[] = []
    const scans = await whileScanning(page, 'counts are typed', () => typeCounts(page, times), BARCODE)
    await checkCounts(page, id)
    const name = 'from the first key of a count to the next field, painted, among 10,000 products'
    return [
      loading,
      { name, measured: median(times), unit: 'ms', aim: { value: 100 } },
      {
        name: `the slowest of ${COUNTS} such counts`,
        measured: Math.max(...times),
        unit: 'ms',
        aim: { value: 100 },
      },
      scans,
      await measureCompletion(page, id, file),
    ]
  })
}

/** The requests alone: another till waits for the service, not for this window to draw. */
async function loadLists(page: Page): Promise<void> {
  for (const status of ['all', 'low', 'expiring'])
    await page.evaluate(`Promise.all([
      desktopApi.inventory.list({ status: '${status}', pageSize: 50 }),
      desktopApi.inventory.listMovements({ pageSize: 50 }),
      desktopApi.inventory.alerts(),
      desktopApi.inventory.listStocktakes({ withoutLines: true }),
    ])`)
}

/** Puts the focus into the first line of a new stocktake, and returns its id. */
async function startCounting(page: Page): Promise<string> {
  await openRoute(page, 'inventory')
  await pressButton(page, 'main', inventory.startStocktake.ar)
  await page.see(fill(counting.progress.ar, { count: 0, total: LINES }))
  await pressButton(page, 'main', counting.nextUncounted.ar)
  return await page.evaluate(
    'desktopApi.inventory.listStocktakes({ withoutLines: true }).then(([{ id }]) => id)',
  )
}

/** Types 100, 101, … into the lines from the first on. */
async function typeCounts(page: Page, times: number[]): Promise<void> {
  for (let line = 0; line < COUNTS; line++) {
    await page.evaluate(`(${watchCount})()`)
    await page.typeByHand(...String(100 + line), line % 2 ? 'Tab' : 'Enter')
    times.push(await page.evaluate('painted'))
    await delay(BETWEEN_COUNTS_MS)
  }
}

async function checkCounts(page: Page, id: string): Promise<void> {
  await eventually(async () => {
    const lines = await page.evaluate<SafeStocktakeSummary['lines']>(
      `desktopApi.inventory.getStocktake('${id}').then(({ lines }) => lines.slice(0, ${COUNTS}))`,
    )
    if (lines.some(({ countedQty }, line) => countedQty !== 100 + line))
      throw new NotYet('A count is not on its line')
  })
}

/** It is one transaction, so it holds the till for as long as it takes, and has no aim. */
async function measureCompletion(page: Page, id: string, file: string): Promise<Figure> {
  using shop = new DatabaseSync(file, { timeout: 5000 })
  shop
    .prepare(`UPDATE "StocktakeLine"
      SET "balanceWhenCounted" = "expectedQty", "countedQty" = "expectedQty" + iif("seq" % 25 = 0, 1, 0)
      WHERE "stocktakeId" = ? AND "countedQty" IS NULL`)
    .run(id)
  async function complete(): Promise<void> {
    await pressButton(page, 'main', inventory.completeStocktake.ar)
    await page.see(inventory.noOpenStocktake.ar)
  }
  const { aim: _, ...figure } = await whileScanning(
    page,
    'a stocktake with 500 differences is completed',
    complete,
    BARCODE,
  )
  return figure
}

/**
 * Times from the last key's own timestamp until the frame after the focus has moved on has been painted. Serialized and
 * run in the page, so it must not use outer variables.
 */
function watchCount(): void {
  const painted = new Promise<number>((resolve, reject) => {
    let struckAt = Number.NaN
    window.onkeydown = event => {
      struckAt = event.timeStamp
    }
    // a task posted from a frame's callback runs after that frame's layout and paint
    const onFocus = () => requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - struckAt)))
    addEventListener('focusin', onFocus, { once: true })
    setTimeout(() => reject(new Error('The focus never moved on')), 30_000)
  })
  Object.assign(globalThis, { painted })
}
