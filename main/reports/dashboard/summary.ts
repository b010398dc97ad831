/*
 * Builds the dashboard for the day so far and the trend before it. One moment is fixed first, the
 * books catch up if they are enabled, and a single readApart call then fetches the figures.
 * Revenue and costs from salesFinancialFacts, joined with the other money, go into earningsOf
 * together with the books' accounts to give the profits. Sums stay in cents until the result is
 * put together.
 */
import { fromCents } from '#common/decimal.ts'
import type { DashboardSummary, DashboardSummaryQuery } from '#contract/dashboard.ts'
import {
  type AccountingServices,
  readAccountingSettings,
  reportedProfitAndLoss,
} from '#main/accounting/index.ts'
import { selectSupplierFigures } from '#main/procurement/index.ts'
import { type Db, mustExist, now } from '#main/runtime/index.ts'
import { selectCustomerFigures } from '#main/sales/index.ts'
import { earningsOf } from '../profit/earnings.ts'
import { otherMoney } from '../profit/other-money.ts'
import { factQueries, salesFinancialFacts } from '../profit/sales-financial-facts.ts'
import { cashierSales } from '../sales/cashier-sales.ts'
import { localSpans } from '../sales/local-spans.ts'
import { salesBySpan } from '../sales/sales-by-span.ts'
import { stockAlerts } from '../stock/stock-alerts.ts'
import { takings } from './takings.ts'
import { topCashiers, topProducts } from './top-lists.ts'

const TREND_DAYS_DEFAULT = 7

/** How the day is going, until this moment. */
export async function dashboardSummary(
  db: Db,
  { passes }: AccountingServices,
  { trendDays = TREND_DAYS_DEFAULT }: DashboardSummaryQuery,
): Promise<DashboardSummary> {
  // Read once, so that the bounds of today, the trend and generatedAt agree even if midnight
  // passes meanwhile.
  const moment = now()
  const [year, month, day] = [moment.getFullYear(), moment.getMonth(), moment.getDate()]
  const today = { from: new Date(year, month, day).toISOString(), to: moment.toISOString() }
  // Today is one of the trend days. A day number below 1 rolls back into the month before: on 1
  // March with two days, 1 − 2 + 1 = 0 is the last of February.
  const days = localSpans('day', new Date(year, month, day - trendDays + 1), moment)
  // Awaited before the reads, so that the accounts are read with the pending entries in them.
  if (readAccountingSettings(db).enabled) await passes.postPending()
  // Results come in the order of the queries: factQueries fills the first three places and each
  // later query one. A query added in one list needs its place in the other.
  const [
    total,
    sold,
    costs,
    [money],
    accounts,
    daysWithSales,
    [taken],
    cashiers,
    [customers],
    [suppliers],
    [alerts],
  ] = await db.readApart(
    ...factQueries(today),
    otherMoney(today),
    reportedProfitAndLoss(db, today),
    salesBySpan(days),
    takings(today),
    cashierSales(today),
    selectCustomerFigures(db),
    selectSupplierFigures(db),
    stockAlerts(db, today.to),
  )
  const { cashCents, cardCents, creditCents } = mustExist(taken)
  const { products, revenueCents, costCents } = await salesFinancialFacts(db, total, sold, costs)
  const records = { revenueCents, costCents, ...mustExist(money) }
  // Either profit may be null, which is passed on as null and not as 0.
  const { grossCents, netCents, booksBeganAt } = await earningsOf(db, today, records, accounts)
  const salesOf = new Map(daysWithSales.map(row => [row.period, row]))
  // The last span is today's; without a row for it, the counts below fall back to 0.
  const soldToday = salesOf.get(days.at(-1)?.period ?? '')
  return {
    generatedAt: today.to,
    todayFrom: today.from,
    todayTo: today.to,
    booksBeganAt,
    today: {
      saleCount: soldToday?.orderCount ?? 0,
      orderCount: soldToday?.orderCount ?? 0,
      returnCount: soldToday?.returnCount ?? 0,
      netSales: fromCents(revenueCents),
      profit: netCents === null ? null : fromCents(netCents),
      grossProfit: grossCents === null ? null : fromCents(grossCents),
      cashSales: fromCents(cashCents),
      cardSales: fromCents(cardCents),
      creditSales: fromCents(creditCents),
    },
    balances: {
      customerDebt: fromCents(mustExist(customers).outstandingCents),
      supplierDebt: fromCents(mustExist(suppliers).outstandingCents),
    },
    alerts: mustExist(alerts),
    topProducts: topProducts(products),
    topCashiers: topCashiers(cashiers),
    salesTrend: days.map(({ period }) => {
      // Going through the days and not the rows keeps a day without sales in the trend, as 0.
      const { orderCount = 0, grossCents = 0, taxCents = 0 } = salesOf.get(period) ?? {}
      return { date: period, orderCount, netSales: fromCents(grossCents - taxCents) }
    }),
  }
}
