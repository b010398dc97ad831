/*
 * Measures e-invoicing at the scale of the big shop, against a test gateway and with a cashier
 * scanning. A first start onboards the device and sells through an outage, which leaves real
 * e-invoices waiting. With the application closed, past e-invoices are added straight to the file.
 * Three further starts then measure the retry round, the monitor and the archive. The retry round
 * has to be the first of these, as it needs the waiting e-invoices.
 */
import { join } from 'node:path'
import type { ZatcaArchiveExport, ZatcaMonitorPage } from '#contract/zatca-monitor.ts'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import type { RunningApplication } from '../../window/application.ts'
import { environmentFor, onboardDevice } from '../../window/onboarded-device.ts'
import type { Page } from '../../window/page.ts'
import { flushToDisk } from '../bench-shop.ts'
import { BIG_SHOP } from '../big-shop/kept-file.ts'
import { installBigShop } from '../big-shop-window.ts'
import { timesOf } from '../compare.ts'
import { type Figure, median } from '../figure.ts'
import { watchGrowth } from '../memory.ts'
import { productBarcode } from '../sample-products.ts'
import { whileScanning } from '../scanning.ts'
import { openCounter, untilCounted } from './counter.ts'
import { addPastEInvoices, saudiDayOfEInvoice } from './past-e-invoices.ts'

/** The most that one round sends again, and the most that it catches up. */
const FULL_ROUND = 25
const ARCHIVED = 50_000
const BARCODE = productBarcode(0)

/** The real application on a copy of the big shop, in which every sale has an e-invoice. */
export async function measureBigShopEInvoices(bigShopFile: string): Promise<Figure[]> {
  // Disposed in reverse order: the shop goes first, while the gateway that it talks to is still
  // there.
  await using gateway = await startTestGateway()
  using shop = installBigShop(bigShopFile, () => environmentFor(gateway))
  const { folder, file, afterAStart } = shop

  await afterAStart(({ page }) => sellThroughAnOutage(page, gateway))
  // The outage was set to last for ever, so it has to be lifted here or the retry round would get
  // nothing through.
  gateway.behave()
  addPastEInvoices(file, FULL_ROUND)
  flushToDisk(file)
  // The archive is exported up to this day, chosen so that it holds about as many e-invoices as
  // its figure names.
  const lastDay = saudiDayOfEInvoice(file, ARCHIVED)
  return [
    await afterAStart(({ page }) => measureRetryRound(page)),
    ...(await afterAStart(({ page }) => measureMonitor(page))),
    ...(await afterAStart(application => measureArchive(application, lastDay, join(folder, 'archive')))),
  ]
}

/** Leaves one e-invoice accepted with a warning, which is the monitor's worst case, and a full round waiting. */
async function sellThroughAnOutage(page: Page, gateway: TestGateway): Promise<void> {
  await onboardDevice(page, gateway)
  const sell = await openCounter(page)
  gateway.misbehave({ kind: 'warn', warnings: [{ code: 'BR-KSA-37', message: 'Check the building number' }] })
  await sell()
  // Waits until the warning is counted before the gateway starts to hang up, so that this sale
  // cannot fall into the outage.
  await untilCounted(page, 'warnings', 1)
  gateway.misbehave({ kind: 'hang-up' }, { times: Number.POSITIVE_INFINITY })
  for (let sold = 0; sold < FULL_ROUND; sold++) await sell()
  // All 25 have to be counted as pending before the application closes, since the next start finds
  // its full round in them.
  await untilCounted(page, 'pending', FULL_ROUND)
}

function measureRetryRound(page: Page): Promise<Figure> {
  async function fullRound(): Promise<void> {
    const round = await page.evaluate<{ resent: number; issued: number }>('desktopApi.zatca.retryNow()')
    // Both halves must reach the limit of 25. A round with less to do would be quicker and its
    // figure would say nothing about the worst case.
    if (round.resent !== FULL_ROUND || round.issued !== FULL_ROUND)
      throw new Error(`The round was not a full one: ${JSON.stringify(round)}`)
  }
  return whileScanning(page, 'the big shop has its first retry round', fullRound, BARCODE)
}

/**
 * The keys end the figures' names, so the plain first page has an empty one. Page 7,000 shows what
 * it costs to reach far into the list, with and without a filter.
 */
const MONITOR_QUERIES = {
  '': {},
  ', page 7,000': { page: 7000 },
  ', page 7,000 of those with warnings': { filter: 'warnings', page: 7000 },
  ', searching a number': { search: '12345' },
  ', searching one digit': { search: '1' },
}

async function measureMonitor(page: Page): Promise<Figure[]> {
  async function load(query: object): Promise<void> {
    const { rows, counts } = await page.evaluate<ZatcaMonitorPage>(
      `desktopApi.zatca.monitor(${JSON.stringify(query)})`,
    )
    // An empty page or too few warnings would mean that the past e-invoices are not there, and the
    // times would be those of a small shop.
    if (rows.length === 0 || counts.warnings < BIG_SHOP.sales)
      throw new Error(`The monitor shows ${rows.length} rows of ${JSON.stringify(counts)}`)
  }
  const figures: Figure[] = []
  async function browse(): Promise<void> {
    for (const [detail, query] of Object.entries(MONITOR_QUERIES)) {
      // Eleven loads of each query, of which the sixth in order of time is the median.
      const times = await timesOf(() => load(query), 0, 11)
      figures.push({
        name: `a page of the big shop's e-invoices${detail}`,
        measured: median(times),
        unit: 'ms',
      })
    }
  }
  // `browse` fills `figures` while the scans go on, so they are complete once this wait is over.
  const scans = await whileScanning(page, 'the monitor loads these pages', browse, BARCODE)
  const openPortal = () =>
    page.evaluate('Promise.all([desktopApi.zatca.status(), desktopApi.zatca.alerts()])')
  return [...figures, scans, await whileScanning(page, 'the portal counts them', openPortal, BARCODE)]
}

async function measureArchive(
  application: RunningApplication,
  to: string,
  folder: string,
): Promise<Figure[]> {
  const { page } = application
  async function exportArchive(): Promise<void> {
    // The export call and its dialog are awaited together, because the folder is handed over
    // through the dialog while the call is still open.
    const [archive] = await Promise.all([
      page.evaluate<ZatcaArchiveExport>(`desktopApi.zatca.exportArchive({ to: '${to}' })`),
      application.nextDialog().then(dialog => dialog.accept(folder)),
    ])
    // Fails when nothing was saved or fewer than 50,000 were signed, so the figure's name stays
    // true.
    if (!archive.saved || archive.signed < ARCHIVED)
      throw new Error(`The archive is ${JSON.stringify(archive)}`)
  }
  // Watched from before the export, so that its memory growth is counted from the state at rest.
  using growth = watchGrowth(application.processId)
  const start = performance.now()
  const scans = await whileScanning(page, 'they are archived', exportArchive, BARCODE)
  // Milliseconds to seconds, over the whole of the scanned run: 90,000 ms give 90 s.
  const seconds = (performance.now() - start) / 1000
  return [{ name: 'an archive of 50,000 e-invoices', measured: seconds, unit: 's' }, scans, growth.figure()]
}
