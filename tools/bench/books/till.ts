import { DatabaseSync } from 'node:sqlite'
import type { PostingOutcome } from '#contract/accounting-results.ts'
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
  {
    using connection = new DatabaseSync(shop.file)
    postFromTheBeginning(connection)
  }
  flushToDisk(shop.file)
  return [
    await shop.afterAStart(({ page }) => measurePass(page)),
    ...(await shop.afterAStart(application => measureStatements(application))),
  ]
}

function measurePass(page: Page): Promise<Figure> {
  async function postAll(): Promise<void> {
    const { posted, failed } = await page.evaluate<PostingOutcome>('desktopApi.accounting.reconcile()')
    if (failed > 0 || posted < 200_000) throw new Error(`${posted} posted, ${failed} failed`)
  }
  return whileScanning(page, 'a pass posts a whole year', postAll, BARCODE)
}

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

async function measureStatements({ page, processId }: RunningApplication): Promise<Figure[]> {
  using growth = watchGrowth(processId)
  const figures: Figure[] = []
  async function readAll(): Promise<void> {
    for (const [name, request] of Object.entries(STATEMENTS)) {
      const ask = () =>
        page.evaluate(`desktopApi.accounting.accounts().then(accounts => {
          const cash = accounts.find(({ systemKey }) => systemKey === 'cash').id
          return desktopApi.accounting.${request}.then(() => undefined)
        })`)
      const [measured = Number.NaN] = await timesOf(ask, 0, 1)
      figures.push({ name: `${name} of a whole year`, measured, unit: 'ms' })
    }
  }
  const scans = await whileScanning(page, 'the statements are drawn up', readAll, BARCODE)
  return [...figures, scans, growth.figure()]
}
