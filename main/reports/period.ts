import { and, between, eq } from 'drizzle-orm'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { purchases } from '#main/procurement/tables.ts'
import { sales } from '#main/sales/tables.ts'

/** Two moments as they are stored, so that they compare as text. Both are included. */
export interface Period {
  readonly from: string
  readonly to: string
}

/** A request may write its moments without milliseconds. */
export const parseRange = ({ from, to }: ReportDateRangeQuery): Period => ({
  from: new Date(from).toISOString(),
  to: new Date(to).toISOString(),
})

/** The sales, credit notes and debit notes that were completed in the period. */
export const saleRangeWhere = ({ from, to }: Period) =>
  and(eq(sales.status, 'completed'), between(sales.completedAt, from, to))

export const purchaseWhere = ({ from, to }: Period) =>
  and(eq(purchases.status, 'completed'), between(purchases.completedAt, from, to))
