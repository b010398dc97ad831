import { fromCents } from '#common/decimal.ts'
import type { ProfitReport, ReportDateRangeQuery } from '#contract/reports.ts'
import { type AccountingServices, readAccountingSettings } from '#main/accounting/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'
import { netProfit, otherResultQueries, otherResults } from './other-results.ts'
import { factQueries, type ProductFacts, salesFinancialFacts } from './sales-financial-facts.ts'

/** The income statement. Its expenses and other income come from the books, from the day they began. */
export async function profit(
  db: Db,
  { passes }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<ProfitReport> {
  const period = parseRange(query)
  const books = readAccountingSettings(db)
  if (books.enabled) await passes.postPending({ full: true })
  const [total, sold, costs, money, accounts, missingSales] = await db.readApart(
    ...factQueries(period),
    ...otherResultQueries(db, books, period),
  )
  const { products, revenueCents, costCents, missingCosts } = await salesFinancialFacts(
    db,
    total,
    sold,
    costs,
  )
  const grossCents = less(revenueCents, costCents)
  const others = otherResults(books, money, accounts, missingSales)
  return {
    ...query,
    rows: products.map(profitOfProduct).sort(byProfit),
    totalRevenue: fromCents(revenueCents),
    totalCost: riyalsOf(costCents),
    totalProfit: riyalsOf(grossCents),
    missingCostLines: missingCosts,
    operatingExpenses: fromCents(others.expenseCents),
    otherIncome: fromCents(others.incomeCents),
    netIncome: grossCents === null ? null : fromCents(netProfit(grossCents, others)),
    ledgerGrossProfit: riyalsOf(others.ledgerGrossCents),
    reconciliationDifference: riyalsOf(less(grossCents, others.ledgerGrossCents)),
  }
}

type Row = ProfitReport['rows'][number]

function profitOfProduct(product: ProductFacts): Row {
  const { productId, productSku, productName, quantitySold, quantityReturned, revenueCents, costCents } =
    product
  return {
    ...{ productId, productSku, productName },
    quantityNet: quantitySold - quantityReturned,
    revenue: fromCents(revenueCents),
    cost: riyalsOf(costCents),
    profit: riyalsOf(less(revenueCents, costCents)),
  }
}

/** The most profitable first, and those with an unknown profit last. */
const byProfit = (a: Row, b: Row): number =>
  a.profit === null || b.profit === null
    ? Number(a.profit === null) - Number(b.profit === null)
    : b.profit - a.profit

const less = (cents: number | null, lessCents: number | null): number | null =>
  cents === null || lessCents === null ? null : cents - lessCents
const riyalsOf = (cents: number | null): number | null => (cents === null ? null : fromCents(cents))
