/*
 * Finds each tables.ts one level up and below, collects the tables that those modules export, and
 * compares their columns with a freshly migrated database. Names, types, required flags and column
 * order must all agree.
 */
import { globSync } from 'node:fs'
import { is, sql } from 'drizzle-orm'
import { getTableConfig, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { expect, test } from 'vitest'
import { openTestDatabase } from './test-database.ts'

const files = globSync('../**/tables.ts', { cwd: import.meta.dirname })
const modules = await Promise.all(files.map(file => import(`${import.meta.dirname}/${file}`)))
const tables = modules.flatMap(Object.values).filter(value => is(value, SQLiteTable))
const db = openTestDatabase()

test.each(tables.map(getTableConfig))('the migrations make the table $name as the code knows it', table => {
  // A primary key counts as not required on this side, even if the code marks it not null.
  const known = table.columns.map(column => ({
    name: column.name,
    type: column.getSQLType().toUpperCase(),
    required: column.notNull && !column.primary ? 1 : 0,
  }))
  // A missing table gives no rows, so the comparison fails instead of the query.
  const made = db.all(
    sql`SELECT "name", "type", "notnull" AS "required" FROM pragma_table_info(${table.name})`,
  )
  expect(made).toEqual(known)
})
