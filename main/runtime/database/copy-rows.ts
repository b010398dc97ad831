import { getTableColumns, getTableName, type SQL, sql } from 'drizzle-orm'
import { compileSql, type Reader, SOURCE } from './reader.ts'
import type { RecordTable } from './rows.ts'
import type { Tx } from './transaction.ts'

type Row = Readonly<Record<string, unknown>>

interface Exceptions {
  /** Fields that each database keeps for itself, with their initial values; undefined means the column's default. */
  readonly own?: Row
  /** Fields computed from both rows when the database already has the row. */
  readonly merged?: Readonly<Record<string, SQL>>
}

/** Copies a table's rows from another database over the same rows of this one, and says if there were any. */
export function copyRows(source: Reader, tx: Tx, table: RecordTable, exceptions?: Exceptions): boolean {
  const rows: Row[] = source.select().from(table).all()
  copyGivenRows(tx, table, rows, exceptions)
  return rows.length > 0
}

/**
 * The same for rows that the caller has read. Columns that this database doesn't have yet are left out: a backup that is
 * being restored has the schema of its time.
 */
export function copyGivenRows(
  tx: Tx,
  table: RecordTable,
  rows: Iterable<Row>,
  { own = {}, merged = {} }: Exceptions = {},
): void {
  const known = tx
    .all<{ name: string }>(sql`SELECT "name" FROM pragma_table_info(${getTableName(table)})`)
    .map(({ name }) => name)
  const columns = Object.entries(getTableColumns(table)).filter(
    ([field, { name }]) =>
      field !== 'seq' && known.includes(name) && !(field in own && own[field] === undefined),
  )
  const names = columns.map(([, { name }]) => sql.identifier(name))
  const values = columns.map(([field, column]) =>
    field === 'updatedAt' ? sql`iso_now()` : sql`${sql.param(sql.placeholder(field), column)}`,
  )
  const changes = columns.flatMap(([field, { name }]) =>
    ['id', 'createdAt', ...Object.keys(own)].includes(field)
      ? []
      : sql`${sql.identifier(name)} = ${merged[field] ?? sql`"excluded".${sql.identifier(name)}`}`,
  )
  const write = compileSql(sql`
    INSERT INTO ${table} (${sql.join(names, sql`, `)}) VALUES (${sql.join(values, sql`, `)})
    ON CONFLICT ("id") DO UPDATE SET ${sql.join(changes, sql`, `)}`)
  for (const row of rows) write.run(tx[SOURCE], { ...row, ...own })
}
