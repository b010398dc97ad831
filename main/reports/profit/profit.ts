/*
 * Builds the income statement from two sources that should agree: the shop's documents and its
 * ledger. Pending documents are posted first, then everything is read together, and `earningsOf`
 * joins the two sources and works out their difference. Amounts stay in whole cents until the
 * report is put together. An unknown cost travels as null through to the report.
 */
import { fromCents } from '#common/decimal.ts'
import type { ProfitReport, ReportDateRangeQuery } from '#contract/reports.ts'
import {
  type AccountingServices,
  JUST_HAPPENED,
  MAX_READINGS,
  readAccountingSettings,
  reportedProfitAndLoss,
} from '#main/accounting/index.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'
import { earningsOf } from './earnings.ts'
import { otherMoney } from './other-money.ts'
import { factQueries, type ProductFacts, salesFinancialFacts } from './sales-financial-facts.ts'

/**
 * The income statement. If the shop has sold since the books were brought up to date, all is read once more, or the sale
 * would show as a difference.
 */
export async function profit(
  db: Db,
  accounting: AccountingServices,
  query: ReportDateRangeQuery,
  reading = 1,
): Promise<ProfitReport> {
  const period = parseRange(query)
  const hasBooks = readAccountingSettings(db).enabled
  // Has to come before the reading: a document that isn't posted yet would count in the records
  // but not in the ledger.
  if (hasBooks) await accounting.passes.postPending({ full: true })
  // The names follow the order of the queries, and `factQueries` supplies the first three. One
  // read for all keeps a sale from slipping in between the documents and the accounts.
  const [total, sold, costs, [money], accounts, [newer]] = await db.readApart(
    ...factQueries(period),
    otherMoney(period),
    reportedProfitAndLoss(db, period),
    JUST_HAPPENED,
  )
  // Starting over also posts again, which brings the newer sale into the books. In a shop that
  // never stops selling the limit ends this, and the last reading is reported as it is.
  if (hasBooks && mustExist(newer).total > 0 && reading < MAX_READINGS)
    return profit(db, accounting, query, reading + 1)
  const { products, revenueCents, costCents, missingCosts } = await salesFinancialFacts(
    db,
    total,
    sold,
    costs,
  )
  const records = { revenueCents, costCents, ...mustExist(money) }
  // Takes the accounts from the same read as the records, so that both describe the same moment.
  const earnings = await earningsOf(db, period, records, accounts)
  return {
    ...query,
    booksBeganAt: earnings.booksBeganAt,
    rows: products.map(profitOfProduct).sort(byProfit),
    totalRevenue: fromCents(revenueCents),
    totalCost: riyalsOf(costCents),
    totalProfit: riyalsOf(earnings.grossCents),
    missingCostLines: missingCosts,
    operatingExpenses: fromCents(earnings.expenseCents),
    otherIncome: fromCents(earnings.incomeCents),
    netIncome: riyalsOf(earnings.netCents),
    ledgerGrossProfit: riyalsOf(earnings.ledgerGrossCents),
    reconciliationDifference: riyalsOf(earnings.differenceCents),
  }
}

type Row = ProfitReport['rows'][number]

/**
 * Subtracts in cents and converts once: 220 less 67 gives 1.53.
 */
function profitOfProduct(product: ProductFacts): Row {
  const { productId, productSku, productName, quantitySold, quantityReturned, revenueCents, costCents } =
    product
  return {
    productId,
    productSku,
    productName,
    quantityNet: quantitySold - quantityReturned,
    revenue: fromCents(revenueCents),
    cost: riyalsOf(costCents),
    profit: costCents === null ? null : fromCents(revenueCents - costCents),
  }
}

/** The most profitable first, and those with an unknown profit last. */
const byProfit = (a: Row, b: Row): number =>
  a.profit === null || b.profit === null
    ? Number(a.profit === null) - Number(b.profit === null)
    : b.profit - a.profit

/**
 * Keeps an unknown amount apart from a real zero.
 */
const riyalsOf = (cents: number | null): number | null => (cents === null ? null : fromCents(cents))
