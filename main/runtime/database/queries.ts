import { and, count, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { plainText } from '#common/plain-text.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { ProgrammingError } from '../programming-error.ts'
import { missingRow } from './database-error.ts'
import type { Reader } from './reader.ts'

const literal = (text: string): string => text.replace(/[\\%_]/g, '\\$&')

/**
 * The column, such as a number or a code, contains the text, whatever its digits and the case of the letters A to Z. For
 * names there is `nameContains`.
 */
export function contains(column: SQLiteColumn, text: string): SQL {
  const holds = (form: string) => sql`${column} LIKE ${`%${literal(form)}%`} ESCAPE '\\'`
  const digits = toAsciiDigits(text)
  return digits === text ? holds(text) : sql`(${holds(text)} OR ${holds(digits)})`
}

/**
 * The name contains the text, however both are spelled (`plainText`). This takes a microsecond for each row, so the
 * products have "ProductSearch" instead.
 */
export const nameContains = (column: SQLiteColumn, text: string): SQL =>
  sql`instr(plain_text(${column}), ${plainText(text)}) > 0`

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

/** What the user named; "not found" where it is gone. */
export function orNotFound<Row>(row: Row | undefined): Row {
  if (row === undefined) throw missingRow()
  return row
}

/** What can't be missing, such as the row of a sum, or one that this transaction has read or written. */
export function mustExist<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new ProgrammingError('Something that must exist is missing')
  return value
}

export const countRows = (db: Reader, table: SQLiteTable, condition?: SQL): number =>
  db.select({ total: count() }).from(table).where(condition).get()?.total ?? 0
