/*
 * Measures accounting in the running application while barcodes are scanned, so each job is judged
 * by what the till feels of it. Books are enabled in one start, the queue is refilled directly in
 * the closed shop's file, and each of the three measurements then gets a start of its own. Their
 * order matters: the statements and reports read what the first pass has posted. Both reading
 * measurements share one routine, which times each request and watches the service's memory.
 */
import { DatabaseSync } from 'node:sqlite'
import type { PostingOutcome } from '#contract/accounting-results.ts'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import type { RunningApplication } from '../../window/application.ts'
import type { Page } from '../../window/page.ts'
import { flushToDisk } from '../bench-shop.ts'
import { installBigShop } from '../big-shop-window.ts'
import { timesOf } from '../compare.ts'
import type { Figure } from '../figure.ts'
import { watchGrowth } from '../memory.ts'
import { productBarcode } from '../sample-products.ts'
import { whileScanning } from '../scanning.ts'
import { postFromTheBeginning } from './from-the-beginning.ts'

const BARCODE = productBarcode(0)

/** The real application, which posts a year of the big shop and then draws up its statements, while a cashier scans. */
export async function measureTill(bigShopFile: string): Promise<Figure[]> {
  using shop = installBigShop(bigShopFile)
  await shop.afterAStart(({ page }) =>
    page.evaluate('desktopApi.accounting.enable({ openingCash: 0, openingBank: 0 })'),
  )
  // The block closes the connection before the file is flushed and the application opens it again.
  {
    using connection = new DatabaseSync(shop.file)
    postFromTheBeginning(connection)
  }
  flushToDisk(shop.file)
  return [
    await shop.afterAStart(({ page }) => measurePass(page)),
    ...(await shop.afterAStart(application => measureStatements(application))),
    ...(await shop.afterAStart(application => measureReports(application))),
  ]
}

function measurePass(page: Page): Promise<Figure> {
  async function postAll(): Promise<void> {
    const { posted, failed } = await page.evaluate<PostingOutcome>('desktopApi.accounting.reconcile()')
    // A smaller pass would not be the load that this figure claims to show, so it fails instead of
    // looking fast.
    if (failed > 0 || posted < 200_000) throw new Error(`${posted} posted, ${failed} failed`)
  }
  return whileScanning(page, 'a pass posts a whole year', postAll, BARCODE)
}

/** As written in the page, where `cash` is an account's id. */
const STATEMENTS = {
  'a page of the journal': 'journal({})',
  'a page of the journal of one account': 'journal({ accountId: cash })',
  'the trial balance': 'trialBalance({})',
  'the income statement': 'incomeStatement({})',
  'the balance sheet': 'balanceSheet({})',
  'the VAT return': 'vatReturn({})',
  'the ageing of what customers owe': `aging({ kind: 'customer' })`,
  'the cash flow': 'cashFlow({})',
  'the cost-centre report': 'costCenterReport({})',
  'the budget report': 'budgetVsActual({ year: new Date().getFullYear() })',
  'the health check': 'integrity()',
  'the open card payments': `reconciliationView({ account: 'card_clearing', statementDate: new Date().toISOString() })`,
  "the cash account's ledger": 'ledger({ accountId: cash })',
}

/**
 * The scans meanwhile have an aim of 50 ms; the statements themselves are timed without one.
 */
const measureStatements = (application: RunningApplication) =>
  measureReading(application, 'the statements are drawn up', 50, async read => {
    // Each request first fetches the accounts to find the cash account's id, even where it is not
    // used, so every time includes that call.
    for (const [name, request] of Object.entries(STATEMENTS))
      await read(
        `${name} of a whole year`,
        `desktopApi.accounting.accounts().then(accounts => {
          const cash = accounts.find(({ systemKey }) => systemKey === 'cash').id
          return desktopApi.accounting.${request}
        })`,
      )
  })

const measureReports = (application: RunningApplication) =>
  measureReading(application, 'all reports are drawn up', 100, async read => {
    await read('the dashboard', 'desktopApi.dashboard.summary()')
    // Starts in 2000 to take in the shop's whole history, not just a year.
    const wholePast = JSON.stringify({ from: '2000-01-01T00:00:00.000Z', to: new Date().toISOString() })
    // Taken from the channel list, so a report added to the contract is measured too.
    const reports = Object.values<ChannelEntry>(channels).filter(({ api }) => api.startsWith('reports.'))
    // A channel that declares a request gets the range; the others are called with no argument.
    for (const { api, request } of reports)
      await read(`the report ${api}`, `desktopApi.${api}(${request ? wholePast : ''})`)
  })

/** What each request takes, what a cashier notices of it and how far the service grows. */
async function measureReading(
  { page, processId }: RunningApplication,
  what: string,
  aimMs: number,
  readAll: (read: (name: string, request: string) => Promise<void>) => Promise<void>,
): Promise<Figure[]> {
  using growth = watchGrowth(processId)
  const figures: Figure[] = []
  // Runs the request once and keeps its time. The page drops the result, so handing a large answer
  // back to the bench is not part of the measurement. The NaN only satisfies the type, since one
  // round always gives one time.
  const read = async (name: string, request: string) => {
    const [measured = Number.NaN] = await timesOf(
      () => page.evaluate(`${request}.then(() => undefined)`),
      0,
      1,
    )
    figures.push({ name, measured, unit: 'ms' })
  }
  // `readAll` fills `figures` through `read` during the scans, so the list may only be spread
  // after this wait.
  const scans = await whileScanning(page, what, () => readAll(read), BARCODE)
  // The given aim comes after the spread and so replaces any that the scans bring. Growth is read
  // before `using` ends the watch.
  return [...figures, { ...scans, aim: { value: aimMs } }, growth.figure()]
}
