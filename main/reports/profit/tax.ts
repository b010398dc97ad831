import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { TaxReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { type AccountingServices, readAccountingSettings } from '#main/accounting/index.ts'
import { purchaseLineItems, purchases } from '#main/procurement/tables.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import { type Period, parseRange, purchaseWhere } from '../period.ts'
import { salesTotals } from '../sales/sales-totals.ts'
import { otherMoney } from './other-money.ts'

/** A line that doesn't say how much of its VAT the shop gets back counts in full. */
const linesTax = sql`(
  SELECT ifnull(sum(ifnull(${purchaseLineItems.recoverableTaxCents}, ${purchaseLineItems.taxCents})), 0)
  FROM ${purchaseLineItems} WHERE ${purchaseLineItems.purchaseId} = ${purchases.id})`

const purchaseTax = (period: Period) => sql<{ cents: number }>`
  SELECT ifnull(sum(
    iif(${purchases.kind} = 'return', -1, 1) * (${purchases.additionalRecoverableTaxCents} + ${linesTax})
  ), 0) AS "cents"
  FROM ${purchases} WHERE ${purchaseWhere(period)}`

/** The VAT that the shop owes and the VAT that it gets back; by its books, where it keeps them. */
export async function tax(
  db: Db,
  { passes, statements }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<TaxReport> {
  const period = parseRange(query)
  if (readAccountingSettings(db).enabled) {
    await passes.postPending({ full: true })
    const { outputVatCents, inputVatCents } = await statements.vatReturn(period)
    return taxReport(query, outputVatCents, inputVatCents)
  }
  const [[sold], [bought], [money]] = await db.readApart(
    salesTotals(period),
    purchaseTax(period),
    otherMoney(period),
  )
  const purchasesCents = mustExist(bought).cents + mustExist(money).recoverableTaxCents
  return taxReport(query, mustExist(sold).taxCents, purchasesCents)
}

const taxReport = (query: ReportDateRangeQuery, salesCents: number, purchasesCents: number): TaxReport => ({
  ...query,
  salesTax: fromCents(salesCents),
  purchaseTax: fromCents(purchasesCents),
  netTax: fromCents(salesCents - purchasesCents),
})
