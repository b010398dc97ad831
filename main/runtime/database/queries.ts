import { and, count, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { missingRow } from './database-error.ts'
import type { Reader } from './reader.ts'

const literal = (text: string): string => text.replace(/[\\%_]/g, '\\$&')

/** The column contains the text: LIKE with its wildcards escaped, ASCII case-insensitive. */
export const contains = (column: SQLiteColumn, text: string): SQL =>
  sql`${column} LIKE ${`%${literal(text)}%`} ESCAPE '\\'`

export const startsWith = (column: SQLiteColumn, text: string): SQL =>
  sql`${column} LIKE ${`${literal(text)}%`} ESCAPE '\\'`

/** The WHERE clause of plain SQL: all of the conditions that are present. */
export function where(...conditions: readonly (SQL | undefined)[]): SQL {
  const all = and(...conditions)
  // no WHERE TRUE: it would turn off SQLite's fast path for count(*)
  return all ? sql`WHERE ${all}` : sql``
}

/** The rows of a page, for `.limit()` and `.offset()`. */
export const rowsOfPage = ({ page, pageSize }: { page: number; pageSize: number }) => ({
  limit: pageSize,
  offset: (page - 1) * pageSize,
})

/** The one row that a write or a sum always answers; throws "P2025" if a write matched none. */
export function changedRow<Row>(row: Row | undefined): Row {
  if (row === undefined) throw missingRow()
  return row
}

export const countRows = (db: Reader, table: SQLiteTable, condition?: SQL): number =>
  db.select({ total: count() }).from(table).where(condition).get()?.total ?? 0
