import type { StatementResultingChanges } from 'node:sqlite'
import type {
  SQLiteInsertBase,
  SQLiteInsertValue,
  SQLiteTable,
  SQLiteUpdateBuilder,
  SQLiteUpdateSetSource,
} from 'drizzle-orm/sqlite-core'

/**
 * Makes the compiler refuse any other field than the allowed ones. By itself it only does so where they are written out,
 * and not in a spread or a variable.
 */
export type Exact<Given, Allowed> = Given & Readonly<Record<OtherFields<Given, Allowed>, NoSuchColumn>>
type OtherFields<Given, Allowed> = Given extends unknown ? Exclude<keyof Given, keyof Allowed> : never

/** Nothing is one: the compiler's message names it. */
interface NoSuchColumn {
  readonly noSuchColumn: never
}

/** Drizzle's builder, but a field without a column doesn't compile. */
export interface Insert<Table extends SQLiteTable> {
  values<const Row extends SQLiteInsertValue<Table>>(
    rows: Exact<Row, Table['$inferInsert']> | Exact<Row, Table['$inferInsert']>[],
  ): SQLiteInsertBase<Table, 'sync', StatementResultingChanges>
}

/** Drizzle's builder, but a field without a column doesn't compile. */
export interface Update<Table extends SQLiteTable> {
  set<const Changes extends SQLiteUpdateSetSource<Table>>(
    changes: Exact<Changes, Table['$inferInsert']>,
  ): ReturnType<SQLiteUpdateBuilder<Table, 'sync', StatementResultingChanges>['set']>
}
