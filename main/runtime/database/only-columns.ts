import type { StatementResultingChanges } from 'node:sqlite'
import type {
  SQLiteInsertBase,
  SQLiteInsertValue,
  SQLiteTable,
  SQLiteUpdateBuilder,
  SQLiteUpdateSetSource,
} from 'drizzle-orm/sqlite-core'

/** Makes the compiler refuse a field without a column, in a spread or a variable too: drizzle would leave it out. */
export type OnlyColumns<Table extends SQLiteTable, Row> = Readonly<Record<OtherFields<Table, Row>, never>>
type OtherFields<Table extends SQLiteTable, Row> = Row extends unknown
  ? Exclude<keyof Row, keyof Table['$inferInsert']>
  : never

/** Drizzle's builder, which takes columns and nothing else. */
export interface Insert<Table extends SQLiteTable> {
  values<Row extends SQLiteInsertValue<Table>>(
    rows: (Row & OnlyColumns<Table, Row>) | (Row & OnlyColumns<Table, Row>)[],
  ): SQLiteInsertBase<Table, 'sync', StatementResultingChanges>
}

/** Drizzle's builder, which takes columns and nothing else. */
export interface Update<Table extends SQLiteTable> {
  set<Changes extends SQLiteUpdateSetSource<Table>>(
    changes: Changes & OnlyColumns<Table, Changes>,
  ): ReturnType<SQLiteUpdateBuilder<Table, 'sync', StatementResultingChanges>['set']>
}
