import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { VatFigures } from '#contract/accounting-statements.ts'
import type { TaxReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { type AccountingServices, documentsVat, readAccountingSettings } from '#main/accounting/index.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** The VAT that the shop owes and gets back: by its books, and by its documents where it kept none. */
export async function tax(
  db: Db,
  { passes, statements }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<TaxReport> {
  const period = parseRange(query)
  if (!readAccountingSettings(db).enabled) {
    const [[vat]] = await db.readApart(documentsVat(period))
    return taxReport(query, [mustExist(vat)])
  }
  await passes.postPending({ full: true })
  const { beforeBooks, ...ledger } = await statements.vatReturn(period)
  if (!beforeBooks) return taxReport(query, [ledger])
  const { booksBeganAt } = beforeBooks
  return {
    ...taxReport(query, [ledger, beforeBooks]),
    booksBeganAt: booksBeganAt <= period.to ? booksBeganAt : undefined,
  }
}

function taxReport(query: ReportDateRangeQuery, sources: readonly VatFigures[]): TaxReport {
  const salesCents = sumOf(sources, ({ outputVatCents }) => outputVatCents)
  const purchasesCents = sumOf(sources, ({ inputVatCents }) => inputVatCents)
  return {
    ...query,
    salesTax: fromCents(salesCents),
    purchaseTax: fromCents(purchasesCents),
    netTax: fromCents(salesCents - purchasesCents),
  }
}
