import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { TaxReport } from '#contract/money-reports.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { type AccountingServices, readAccountingSettings } from '#main/accounting/index.ts'
import { documentSign } from '#main/cashdesk/index.ts'
import { purchaseLineItems, purchases } from '#main/procurement/tables.ts'
import { changedRow, type Db } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type Period, parseRange, purchaseWhere, saleRangeWhere } from '../period.ts'
import { beforeBooks } from './before-books.ts'
import { otherMoney } from './other-money.ts'

const salesTax = (period: Period) => sql<{ cents: number }>`
  SELECT ifnull(sum(${documentSign} * ${sales.taxCents}), 0) AS "cents"
  FROM ${sales} WHERE ${saleRangeWhere(period)}`

/** A line that doesn't say how much of its VAT the shop gets back counts in full. */
const linesTax = sql`(
  SELECT ifnull(sum(ifnull(${purchaseLineItems.recoverableTaxCents}, ${purchaseLineItems.taxCents})), 0)
  FROM ${purchaseLineItems} WHERE ${purchaseLineItems.purchaseId} = ${purchases.id})`

const purchaseTax = (period: Period) => sql<{ cents: number }>`
  SELECT ifnull(sum(
    iif(${purchases.kind} = 'return', -1, 1) * (${purchases.additionalRecoverableTaxCents} + ${linesTax})
  ), 0) AS "cents"
  FROM ${purchases} WHERE ${purchaseWhere(period)}`

/** The VAT that the shop owes and the VAT that it gets back: by its books, and by its documents before they began. */
export async function tax(
  db: Db,
  { passes, statements }: AccountingServices,
  query: ReportDateRangeQuery,
): Promise<TaxReport> {
  const period = parseRange(query)
  const books = readAccountingSettings(db)
  if (books.enabled) await passes.postPending({ full: true })
  const booked = books.enabled ? await statements.vatReturn(period) : undefined
  const earlier = beforeBooks(books, period)
  const [[sold], [bought], [money]] = await db.readApart(
    salesTax(earlier),
    purchaseTax(earlier),
    otherMoney(earlier),
  )
  const salesCents = changedRow(sold).cents + (booked?.outputVatCents ?? 0)
  const purchasesCents =
    changedRow(bought).cents + changedRow(money).recoverableTaxCents + (booked?.inputVatCents ?? 0)
  return {
    ...query,
    salesTax: fromCents(salesCents),
    purchaseTax: fromCents(purchasesCents),
    netTax: fromCents(salesCents - purchasesCents),
  }
}
