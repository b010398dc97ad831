import { globSync } from 'node:fs'
import { join } from 'node:path'
import { getTableColumns, getTableName, is, sql } from 'drizzle-orm'
import { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { expect, test } from 'vitest'
import { openTestDatabase } from '#main/testing/test-database.ts'
import type { Db } from './database.ts'

const mainFolder = join(import.meta.dirname, '../..')
const tableFiles = globSync('**/tables.ts', { cwd: mainFolder }).sort()

const ownTables = (db: Db) =>
  db.all<{ name: string; strict: number }>(sql`
    SELECT "name", "strict" FROM pragma_table_list
    WHERE "schema" = 'main' AND "type" = 'table'
      AND "name" NOT GLOB 'sqlite_*' AND "name" <> '_schema_migrations'`)

/**
 * SQLite gives numbers here: `notNull` is 0 or 1, and `isKey` is the column's place in the primary
 * key, counted from 1, or 0 outside it.
 */
interface Column {
  name: string
  type: string
  notNull: number
  isKey: number
}
const columnsOf = (db: Db, table: string) =>
  db.all<Column>(sql`
    SELECT "name", "type", "notnull" AS "notNull", "pk" AS "isKey" FROM pragma_table_info(${table})`)

/** The columns of every unique index, or of every index, in their order. */
const indexesOf = (db: Db, table: string, uniqueOnly = false) =>
  db
    .all<{ columns: string }>(sql`
      SELECT group_concat(ifnull("column"."name", '(expression)'), ',' ORDER BY "column"."seqno") AS "columns"
      FROM pragma_index_list(${table}) AS "index", pragma_index_info("index"."name") AS "column"
      WHERE "index"."partial" = 0 AND "index"."unique" >= ${uniqueOnly ? 1 : 0}
      GROUP BY "index"."name"`)
    .map(index => index.columns.split(','))

/**
 * A foreign key has one row per column; `seq` 0 keeps the first, so a key of several columns
 * appears once.
 */
const referencesOf = (db: Db, table: string) =>
  db.all<{ column: string; parent: string; onDelete: string }>(sql`
    SELECT "from" AS "column", "table" AS "parent", "on_delete" AS "onDelete"
    FROM pragma_foreign_key_list(${table}) WHERE "seq" = 0`)

test.each(tableFiles)('main/%s says what the migrations create', async file => {
  const db = openTestDatabase()
  const tables = Object.values(await import(join(mainFolder, file))).filter(value => is(value, SQLiteTable))
  // Without this, a file whose tables are not exported would pass with nothing compared.
  expect(tables).not.toEqual([])
  for (const table of tables) {
    const written = Object.values(getTableColumns(table)).map(
      column => `${column.name} ${column.getSQLType().toUpperCase()}${column.notNull ? ' NOT NULL' : ''}`,
    )
    const migrated = columnsOf(db, getTableName(table)).map(
      column => `${column.name} ${column.type}${column.notNull || column.isKey ? ' NOT NULL' : ''}`,
    )
    // Both sides are sorted, so the order of the columns is free. The table's name is the message
    // of a failure.
    expect(written.sort(), getTableName(table)).toEqual(migrated.sort())
  }
})

test('every table is strict', () => {
  const loose = ownTables(openTestDatabase()).filter(table => !table.strict)
  expect(loose).toEqual([])
})

/** The key columns of a link table, such as user and role. */
const linkKeyOf = (db: Db, table: string): string[] => {
  const references = referencesOf(db, table).map(reference => reference.column)
  // A unique index qualifies if all its columns are references; one that includes an ordinary
  // column doesn't. Without such an index the key is empty.
  return indexesOf(db, table, true).find(columns => columns.every(each => references.includes(each))) ?? []
}

test('every table has seq and id, or is a link table keyed by its references', () => {
  const db = openTestDatabase()
  const faulty = ownTables(db).filter(({ name }) => {
    // A primary key of several columns leaves some in `others`, and then the table fails the test
    // for `seq`.
    const [key, ...others] = columnsOf(db, name).filter(column => column.isKey)
    const hasSeq = key?.name === 'seq' && key.type === 'INTEGER' && others.length === 0
    const hasId = indexesOf(db, name, true).some(columns => columns.join() === 'id')
    // A single unique reference is not enough for a link table: it takes at least two columns.
    return !(hasSeq && (hasId || linkKeyOf(db, name).length > 1))
  })
  // this journal's id is its row number
  expect(faulty.map(({ name }) => name)).toEqual(['ZatcaAuditLog'])
})

test('references have an index, so that neither a lookup nor a deletion reads the whole table', () => {
  const db = openTestDatabase()
  // An index helps only by its first column: one on user and role finds rows by user, not by role.
  // A reference whose deletion has an effect, such as CASCADE, needs its index even in a link
  // table, because SQLite then searches for the rows that point to the deleted one.
  const slow = ownTables(db).flatMap(({ name }) => {
    const linkKey = linkKeyOf(db, name)
    return (
      referencesOf(db, name)
        // exempt: references to the acting user are only displayed, and link tables are read by their first column
        .filter(
          ({ column, parent, onDelete }) =>
            onDelete !== 'NO ACTION' || (parent !== 'User' && !linkKey.includes(column)),
        )
        .filter(({ column }) => !indexesOf(db, name).some(columns => columns[0] === column))
        .map(({ column }) => `${name}.${column}`)
    )
  })
  expect(slow).toEqual([])
})
