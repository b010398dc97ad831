/*
 * Builds one SQL query that works out a VAT return from completed sales, completed purchases and
 * cash expenses, without reading the journal. One subquery gives the sales figures and the other
 * the input VAT. Both yield exactly one row, so their cross join does too, and the outer select
 * derives the net figures from it. The sums are wrapped in ifnull, so a period without documents
 * gives zeros.
 */
import { and, between, eq, type SQL, sql } from 'drizzle-orm'
import type { VatFigures } from '#contract/accounting-statements.ts'
import { documentSign } from '#main/cashdesk/index.ts'
import { cashTransactions } from '#main/cashdesk/tables.ts'
import { purchaseLineItems, purchases } from '#main/procurement/tables.ts'
import { sales } from '#main/sales/tables.ts'
import type { Period } from '../calendar.ts'

/** A line that doesn't say how much of its VAT the shop gets back counts in full. */
const linesTax = sql`(
  SELECT ifnull(sum(ifnull(${purchaseLineItems.recoverableTaxCents}, ${purchaseLineItems.taxCents})), 0)
  FROM ${purchaseLineItems} WHERE ${purchaseLineItems.purchaseId} = ${purchases.id})`

/**
 * BETWEEN includes both ends and needs both, which is why the period is Required here.
 */
const completedIn = (
  { from, to }: Required<Period>,
  table: typeof sales | typeof purchases,
): SQL | undefined => and(eq(table.status, 'completed'), between(table.completedAt, from, to))

/**
 * Totals include the tax: a sale of 1150 with 150 of tax counts as 1000.
 */
const netCents = sql`${sales.totalCents} - ${sales.taxCents}`

/** What a VAT return says by the documents themselves, whether or not they are in the books. */
export const documentsVat = (period: Required<Period>) => sql<VatFigures>`
  SELECT *, "taxableSalesCents" - "salesReturnsCents" AS "netTaxableSalesCents",
    "outputVatCents" - "inputVatCents" AS "netVatPayableCents"
  FROM (
    SELECT ifnull(sum(${netCents}) FILTER (WHERE ${sales.kind} <> 'return'), 0) AS "taxableSalesCents",
      ifnull(sum(${netCents}) FILTER (WHERE ${sales.kind} = 'return'), 0) AS "salesReturnsCents",
      ifnull(sum(${documentSign} * ${sales.taxCents}), 0) AS "outputVatCents"
    FROM ${sales} WHERE ${completedIn(period, sales)}
  ) CROSS JOIN (
    SELECT (
      SELECT ifnull(sum(
        iif(${purchases.kind} = 'return', -1, 1) * (${purchases.additionalRecoverableTaxCents} + ${linesTax})
      ), 0)
      FROM ${purchases} WHERE ${completedIn(period, purchases)}
    ) + (
      SELECT ifnull(sum(${cashTransactions.recoverableTaxCents}), 0) FROM ${cashTransactions}
      WHERE ${cashTransactions.kind} = 'expense'
        AND ${between(cashTransactions.createdAt, period.from, period.to)}
    ) AS "inputVatCents"
  )`
