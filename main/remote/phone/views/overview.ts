/*
 * Gathers the figures of the current local day, a seven-day trend and the newest completed sales
 * into one object for the phone. One moment is taken first and bounds the trend, the day's totals
 * and the stock counts, so they agree on what today is. The queries are then started together, and
 * their rows are merged in memory.
 */
import { desc, eq, sql } from 'drizzle-orm'
import { localSpans, salesBySpan, takings } from '#main/reports/index.ts'
import { type Db, mustExist, now } from '#main/runtime/index.ts'
import { selectCustomerFigures } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import type { PosSyncOverview } from '../shop-views.ts'
import { fetchBranch } from './branch.ts'
import { PENDING_E_INVOICES, REJECTED_E_INVOICES } from './e-invoices.ts'
import { kitchenCounts, selectTables, toTable } from './floor.ts'
import { readSales } from './sales.ts'
import { soldAtProfit, topProducts } from './sold-products.ts'
import { stockCounts } from './stock-state.ts'

const TREND_DAYS = 7
const RECENT_SALES = 6
const NO_SALES = { grossCents: 0, returnedCents: 0, saleCount: 0, returnCount: 0 }

/** How the day is going, until this moment. The branch's id is only repeated. */
export async function buildOverview(db: Db, branchId: string): Promise<PosSyncOverview> {
  const moment = now()
  const [year, month, day] = [moment.getFullYear(), moment.getMonth(), moment.getDate()]
  const today = { from: new Date(year, month, day).toISOString(), to: moment.toISOString() }
  // Today is one of the seven, hence the + 1. A day number below 1 rolls back into the month
  // before: on 3 March, 3 - 7 + 1 = -3 is 25 February in a common year.
  const days = localSpans('day', new Date(year, month, day - TREND_DAYS + 1), moment)
  const latest = db
    .select({ id: sales.id })
    .from(sales)
    .where(eq(sales.status, 'completed'))
    .orderBy(desc(sales.completedAt), desc(sales.seq))
    .limit(RECENT_SALES)
  // The results come back by position, so a query added or moved here needs the same change in the
  // destructuring below.
  const [recentSales, figures] = await Promise.all([
    readSales(db, latest),
    db.readApart(
      salesBySpan(days),
      takings(today),
      soldAtProfit(today),
      topProducts(today),
      stockCounts(moment),
      selectCustomerFigures(db),
      sql<Pick<PosSyncOverview, 'zatcaPending' | 'zatcaRejected'>>`
        SELECT ${PENDING_E_INVOICES} AS "zatcaPending", ${REJECTED_E_INVOICES} AS "zatcaRejected"`,
      kitchenCounts,
      selectTables(db),
    ),
  ])
  const [daysWithSales, [taken], [earned], bestSellers, [stock], [customers], [eInvoices], [kitchen], floor] =
    figures
  const salesOf = new Map(daysWithSales.map(row => [row.period, row]))
  // A day without sales has no row, and spreading undefined adds nothing, so its zeros remain.
  const trend = days.map(({ period }) => ({ ...NO_SALES, ...salesOf.get(period), period }))
  // The last span ends at the moment itself, so today's figures are the end of the trend.
  const { grossCents, returnedCents, saleCount, returnCount } = trend.at(-1) ?? NO_SALES
  const { cashCents, cardCents, creditCents } = mustExist(taken)
  const { outstandingCents, customersWithBalance } = mustExist(customers)
  // The counts are added before || applies, so a day without documents divides by 1 and gives 0;
  // 10000 cents over 3 sales and 1 return give 2500.
  const avgInvoiceCents = Math.round(grossCents / (saleCount + returnCount || 1))
  const isCafe = fetchBranch(db).templateLayout === 'cafe'
  // Returns are added back for todaySalesCents: a grossCents of 9000 with 1000 returned shows
  // 10000 as sales and 9000 as net.
  return {
    branchId,
    businessMode: isCafe ? 'restaurant' : 'retail',
    todaySalesCents: grossCents + returnedCents,
    todayNetCents: grossCents,
    todayProfitCents: mustExist(earned).profitCents,
    todayTransactions: saleCount + returnCount,
    avgInvoiceCents,
    cashSalesCents: cashCents,
    cardSalesCents: cardCents,
    creditSalesCents: creditCents,
    returnsCents: returnedCents,
    trend7d: trend.map(({ period, grossCents, saleCount }) => ({
      date: period,
      label: period.slice(5),
      netSalesCents: grossCents,
      orders: saleCount,
    })),
    ...mustExist(stock),
    receivablesCents: outstandingCents,
    receivablesCustomers: customersWithBalance,
    ...mustExist(eInvoices),
    topProducts: bestSellers,
    recentSales,
    cashVarianceCents: 0,
    shiftOpen: false,
    ...(isCafe && {
      restaurant: {
        openTables: floor.length,
        occupiedTables: floor.filter(({ orderStatus }) => orderStatus !== null).length,
        ...mustExist(kitchen),
        completedToday: saleCount,
        avgOrderCents: avgInvoiceCents,
        tables: floor.map(toTable),
      },
    }),
  }
}
