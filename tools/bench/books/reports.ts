/*
 * Times long reports against plain sums over the same year, and the dashboard against a fixed
 * limit. Each report's name is both its key in the table and the end of its channel, so a new
 * entry there is measured without further code. The dashboard runs under a replaced clock, because
 * its day has to be one on which the shop sold something.
 */
import { replaceClock } from '#main/runtime/index.ts'
import type { BenchShop } from '../bench-shop.ts'
import { compare, timesOf } from '../compare.ts'
import { type Figure, median } from '../figure.ts'

/**
 * Every query here leaves two placeholders, filled with the start and end of the year in that
 * order. Completion times are ISO text, so their first 10 characters are the day and their first 7
 * the month.
 */
const SOLD = `FROM "Sale" WHERE "status" = 'completed' AND "completedAt" BETWEEN ? AND ?`
/**
 * Joins the sales to a table that refers to them and sums per product; `reference` is that table's
 * column holding the sale's id.
 */
const soldWith = (table: string, reference: string, sums: string) => `
  SELECT "productId", ${sums} FROM "Sale" JOIN "${table}" ON "${reference}" = "Sale"."id"
  WHERE "status" = 'completed' AND "completedAt" BETWEEN ? AND ? GROUP BY "productId"`
const SOLD_GOODS = soldWith('SaleLineItem', 'saleId', 'sum("quantity"), sum("lineTotalCents")')
const COST_OF_GOODS = soldWith('InventoryMovement', 'referenceId', 'sum("valueCents")')
const BOOKS = `
  SELECT "accountId", sum("debitCents"), sum("creditCents") FROM "JournalLine"
  WHERE "entryDate" BETWEEN ? AND ? GROUP BY "accountId"`

/** The reports that sum up a shop's whole year, each with the plainest queries of the same sums. */
const LONG_REPORTS: Readonly<Record<string, readonly string[]>> = {
  'daily-sales': [
    `SELECT substr("completedAt", 1, 10), sum("totalCents"), sum("taxCents") ${SOLD} GROUP BY 1`,
  ],
  'monthly-sales': [
    `SELECT substr("completedAt", 1, 7), sum("totalCents"), sum("taxCents") ${SOLD} GROUP BY 1`,
  ],
  'sales-by-cashier': [`SELECT "cashierUserId", sum("totalCents"), sum("taxCents") ${SOLD} GROUP BY 1`],
  'sales-by-product': [SOLD_GOODS],
  'sales-by-category': [SOLD_GOODS],
  profit: [SOLD_GOODS, COST_OF_GOODS],
  tax: [BOOKS],
  'balance-sheet': [BOOKS],
}

/** In a shop whose books are up to date. */
export async function measureReports({ bare, request }: BenchShop): Promise<Figure[]> {
  const today = new Date()
  const yearAgo = new Date(today.getFullYear() - 1, today.getMonth(), today.getDate())
  const year = { from: yearAgo.toISOString(), to: today.toISOString() }
  const figures: Figure[] = []
  for (const [report, queries] of Object.entries(LONG_REPORTS)) {
    // Prepared before the timing, so the baseline pays only for running the queries. The profit
    // report has two, and its baseline runs both.
    const sums = queries.map(query => bare.prepare(query))
    const figure = await compare(`the report "${report}" over a year`, {
      aim: 3,
      rounds: 3,
      request: () => request(`reports:${report}`, year),
      bare: () => sums.map(sum => sum.all(year.from, year.to)),
    })
    figures.push(figure)
  }
  return figures
}

/** On the evening of the shop's last day. */
export async function measureDashboard({ bare, request }: BenchShop): Promise<Figure> {
  const last = bare
    .prepare(`SELECT max("completedAt") AS "at" FROM "Sale" WHERE "status" = 'completed'`)
    .get()
  // Needs at least one completed sale: with none, the time would be NaN.
  const evening = Date.parse(String(last?.at))
  // Time stands still at the last sale, and timers set meanwhile never fire; each gets a cancel
  // function that does nothing.
  const restoreClock = replaceClock({ now: () => evening, setTimer: () => () => {} })
  const times = await timesOf(() => request('dashboard:summary', undefined), 0)
  // Put back once the times are taken, so that whatever runs next has the former clock.
  restoreClock()
  return { name: 'the dashboard of the big shop', measured: median(times), unit: 'ms', aim: { value: 100 } }
}
