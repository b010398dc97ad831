/*
 * Lists and sums up the completed returns of two tables, sales and purchases. A list query first
 * finds only the side and `seq` of the rows on the page, then reads each row in full, so the joins
 * run for one page and not for the whole history. The list, its total and the report share one
 * source of rows, which keeps them in step.
 */
import { and, or, type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type {
  ReturnListQuery,
  ReturnListResult,
  ReturnRecordSummary,
  ReturnReportSummary,
} from '#contract/returns.ts'
import { purchases } from '#main/procurement/tables.ts'
import { contains, type Reader, rowsOfPage, where } from '#main/runtime/index.ts'
import { customerNameContains } from '../invoices/invoice-filter.ts'
import { sales } from '../tables.ts'
import { readReturnRecord } from './return-record.ts'
import { supplierNameContains } from './returnable-purchases.ts'

type Side = ReturnRecordSummary['kind']

// written out, not bound: only so can SQLite see that the partial indexes hold every match
const IS_RETURN = sql`"status" = 'completed' AND "kind" = 'return'`
/**
 * INDEXED BY makes the statement fail if the named index can't be used, instead of falling back to
 * a scan of the table. Renaming or changing an index therefore needs a change here.
 */
const SOURCES: Record<Side, SQL> = {
  sale: sql`"Sale" INDEXED BY "Sale_returns_idx"`,
  purchase: sql`"Purchase" INDEXED BY "Purchase_returns_idx"`,
}

const returnsOf = (side: Side, condition?: SQL): SQL =>
  sql`FROM ${SOURCES[side]} ${where(and(IS_RETURN, condition))}`

/** Customers' and suppliers' returns as one list, newest first; at equal times a customer's comes first. */
export function listReturns(db: Reader, query: ReturnListQuery): ReturnListResult {
  const { kind, page, pageSize } = query
  const sides = kind === 'all' ? (['sale', 'purchase'] as const) : [kind]
  const matches = sides.map(side => ({ side, from: returnsOf(side, searchOf(db, side, query)) }))
  // Both sides select the same three columns, as UNION ALL requires. They are all that sorting and
  // the later lookup need.
  const keys = matches.map(({ side, from }) => sql`SELECT ${side} AS "side", "seq", "completedAt" ${from}`)
  const { limit, offset } = rowsOfPage(query)
  // "side" sorts descending, so "sale" comes before "purchase" at equal times. `seq` settles ties
  // within a side, so that rows don't move between pages.
  const found = db.all<{ side: Side; seq: number }>(sql`
    ${sql.join(keys, sql` UNION ALL `)}
    ORDER BY "completedAt" DESC, "side" DESC, "seq" DESC LIMIT ${limit} OFFSET ${offset}`)
  return {
    items: found.flatMap(({ side, seq }) => readReturnRecord(db, side, seq) ?? []),
    total: sumOf(
      matches,
      ({ from }) => db.get<{ total: number }>(sql`SELECT count(*) AS "total" ${from}`).total,
    ),
    page,
    pageSize,
  }
}

/**
 * Undefined means no further condition, so an empty search matches every return of the side.
 */
function searchOf(db: Reader, side: Side, { search, kind }: ReturnListQuery): SQL | undefined {
  if (!search) return undefined
  if (side === 'sale')
    return or(
      contains(sales.invoiceNumber, search),
      contains(sales.returnReason, search),
      customerNameContains(db, search),
    )
  // Notes are searched only when the list shows purchases alone. In the combined list, a word that
  // occurs just in a purchase's notes finds nothing.
  return or(
    contains(purchases.invoiceNumber, search),
    supplierNameContains(db, search),
    kind === 'purchase' ? contains(purchases.notes, search) : undefined,
  )
}

export function reportReturns(db: Reader): ReturnReportSummary {
  // SQLite's `total` gives 0 when there are no rows, where `sum` would give null.
  const figuresOf = (side: Side) =>
    db.get<{ count: number; cents: number }>(
      sql`SELECT count(*) AS "count", total("totalCents") AS "cents" ${returnsOf(side)}`,
    )
  const [ofSales, ofPurchases] = [figuresOf('sale'), figuresOf('purchase')]
  return {
    saleReturnCount: ofSales.count,
    purchaseReturnCount: ofPurchases.count,
    totalSaleReturns: fromCents(ofSales.cents),
    totalPurchaseReturns: fromCents(ofPurchases.cents),
  }
}
