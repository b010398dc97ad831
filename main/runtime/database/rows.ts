/*
 * Finds, inserts and updates single rows of whichever table is passed in. Each function looks for
 * a compiled query under the table and a text key, builds it if there is none, and runs it on the
 * statements of the reader or transaction at hand. The values are bound by column name, so one
 * query serves all rows that fill the same columns.
 */
import { eq, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { CompiledQuery } from './compiled-query.ts'
import { missingRow } from './database-error.ts'
import type { Exact } from './exact.ts'
import { compile } from './prepared.ts'
import { type Reader, SOURCE } from './reader.ts'
import type { Tx } from './transaction.ts'

// One row of any table, by queries that are prepared once for each set of columns.

export type RecordTable = SQLiteTable & { readonly id: SQLiteColumn }
type Values = Readonly<Record<string, unknown>>

export function findRow<Table extends RecordTable>(
  db: Reader,
  table: Table,
  id: string,
): Table['$inferSelect'] | undefined {
  const query = kept(table, 'find', () =>
    compile(
      db
        .select()
        .from(table as RecordTable)
        .where(eq(table.id, sql.placeholder('id'))),
    ),
  )
  // The query may have been built with another reader, so the source is passed at each run.
  return query.get(db[SOURCE], { id }) as Table['$inferSelect'] | undefined
}

/** Columns that are absent or undefined get their defaults. */
export function insertRow<Table extends SQLiteTable, const Row extends Table['$inferInsert']>(
  tx: Tx,
  table: Table,
  row: Exact<Row, Table['$inferInsert']>,
): void {
  // With { key: 'a', value: undefined } the kept query is "insert key", and the statement doesn't
  // bind a value for the other column.
  const columns = givenColumns(row)
  const query = kept(table, `insert ${columns}`, () =>
    compile(tx.insert(table as SQLiteTable).values(placeholdersOf(columns))),
  )
  query.run(tx[SOURCE], row)
}

/** Columns that are absent or undefined stay as they are. Fails when there is no such row. */
export function updateRow<
  Table extends RecordTable,
  const Changes extends Partial<Omit<Table['$inferInsert'], 'id'>>,
>(tx: Tx, table: Table, id: string, changes: Exact<Changes, Table['$inferInsert']>): void {
  const columns = givenColumns(changes)
  const query = kept(table, `update ${columns}`, () =>
    compile(
      tx
        .update(table as RecordTable)
        .set(placeholdersOf(columns))
        .where(eq(table.id, sql.placeholder('id'))),
    ),
  )
  // The id comes last, so it wins over a field of that name in the changes. SQLite counts the rows
  // that matched, even if their values stay the same, so 0 means that there is no such row.
  if (query.run(tx[SOURCE], { ...changes, id }).changes === 0) throw missingRow()
}

const queries = new WeakMap<SQLiteTable, Map<string, CompiledQuery>>()

/**
 * The columns in a key keep the order of the object: the same columns in another order make a
 * second query, which does the same.
 */
const kept = (table: SQLiteTable, key: string, build: () => CompiledQuery): CompiledQuery =>
  queries.getOrInsertComputed(table, () => new Map()).getOrInsertComputed(key, build)

/**
 * Null counts as given, so it is written; undefined is left out.
 */
const givenColumns = (values: Values): string[] =>
  Object.keys(values).filter(key => values[key] !== undefined)

const placeholdersOf = (columns: readonly string[]): Values =>
  Object.fromEntries(columns.map(column => [column, sql.placeholder(column)]))
