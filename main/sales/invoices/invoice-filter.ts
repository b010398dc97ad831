import { and, eq, or, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { SaleInvoiceListQuery } from '#contract/sales.ts'
import { users } from '#main/access/tables.ts'
import {
  contains,
  localDay,
  nameContains,
  type Reader,
  type RecordTable,
  storableDate,
} from '#main/runtime/index.ts'
import { customers, sales } from '../tables.ts'

/** Which completed documents are wanted. */
export interface InvoiceFilter {
  /** The first and the last moment of completion. */
  readonly from?: string
  readonly to?: string
  readonly condition?: SQL
}

export function buildInvoiceFilter(db: Reader, query: SaleInvoiceListQuery): InvoiceFilter {
  const { kind, search } = query
  return {
    from: parseInvoiceDateBound(query.dateFrom, false),
    to: parseInvoiceDateBound(query.dateTo, true),
    condition: and(
      kind === 'all' ? undefined : eq(sales.kind, kind),
      search
        ? or(
            contains(sales.invoiceNumber, search),
            cashierNameContains(db, search),
            customerNameContains(db, search),
          )
        : undefined,
    ),
  }
}

const CALENDAR_DAY = /^(\d{4})-(\d{2})-(\d{2})$/

/** A calendar day means its start or its end in the shop's time zone. An unreadable text is no bound. */
function parseInvoiceDateBound(text: string | null, endOfDay: boolean): string | undefined {
  if (!text) return undefined
  const [isDay, year, month, day] = CALENDAR_DAY.exec(text) ?? []
  const date = isDay
    ? localDay(Number(year), Number(month), Number(day), endOfDay)
    : storableDate(new Date(text))
  return date?.toISOString()
}

export const customerNameContains = (db: Reader, search: string): SQL | undefined =>
  refersTo(db, sales.customerId, customers, nameContains(customers.name, search))

const cashierNameContains = (db: Reader, search: string): SQL | undefined =>
  refersTo(db, sales.cashierUserId, users, nameContains(users.displayName, search))

/**
 * The names are compared once, however many periods of documents are searched. No condition where nobody has the name,
 * which saves a lookup for every document.
 */
export function refersTo(
  db: Reader,
  column: SQLiteColumn,
  table: RecordTable,
  hasName: SQL,
): SQL | undefined {
  const found = db.select({ id: table.id }).from(table).where(hasName).all()
  if (found.length === 0) return undefined
  return sql`${column} IN (SELECT "value" FROM json_each(${JSON.stringify(found.map(({ id }) => id))}))`
}
