/*
 * Adds up the VAT of a period from the ledger and from the documents that precede it. Pending
 * documents are posted before the sums are read, so that the ledger part is complete.
 */
import { fromCents } from '#common/decimal.ts'
import type { TaxReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import {
  type AccountingServices,
  beforeBooks,
  documentsVat,
  hasFigures,
  readAccountingSettings,
  sumsForVatReport,
  vatOf,
} from '#main/accounting/index.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { parseRange } from '../period.ts'

/** The VAT that the shop owes and gets back: by its books, and by its documents where it kept none. */
export async function tax(
  db: Db,
  { passes }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<TaxReport> {
  const period = parseRange(query)
  const { cutoverAt } = readAccountingSettings(db)
  if (cutoverAt !== null) await passes.postPending({ full: true })
  // The two results are added below, so they must not cover the same documents, or their VAT would
  // count twice.
  const [sums, [documents]] = await db.readApart(
    sumsForVatReport(db, period),
    documentsVat(beforeBooks(db, period)),
  )
  const [ledger, before] = [vatOf(sums), mustExist(documents)]
  // With 150.00 on sales and 200.00 on purchases, the net tax is -50.00: the shop gets money back.
  const salesCents = ledger.outputVatCents + before.outputVatCents
  const purchasesCents = ledger.inputVatCents + before.inputVatCents
  // The date is reported only where the figures really mix both sources.
  const hasBoth = cutoverAt !== null && cutoverAt <= period.to && hasFigures(before)
  return {
    ...query,
    booksBeganAt: hasBoth ? cutoverAt : undefined,
    salesTax: fromCents(salesCents),
    purchaseTax: fromCents(purchasesCents),
    netTax: fromCents(salesCents - purchasesCents),
  }
}
