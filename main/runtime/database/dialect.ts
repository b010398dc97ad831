import { getTableColumns, getTableName, is, Param, type SQL } from 'drizzle-orm'
import { SQLiteSyncDialect, type SQLiteTable } from 'drizzle-orm/sqlite-core'
import { ProgrammingError } from '../programming-error.ts'

/** Refuses a field that the table has no column for: drizzle would leave it out, and it would be lost. */
class StrictDialect extends SQLiteSyncDialect {
  override buildInsertQuery(insert: Parameters<SQLiteSyncDialect['buildInsertQuery']>[0]): SQL {
    if (Array.isArray(insert.values)) for (const row of insert.values) refuseOtherFields(insert.table, row)
    return super.buildInsertQuery(insert)
  }

  override buildUpdateSet(table: SQLiteTable, set: Parameters<SQLiteSyncDialect['buildUpdateSet']>[1]): SQL {
    refuseOtherFields(table, set)
    return super.buildUpdateSet(table, set)
  }
}

function refuseOtherFields(table: SQLiteTable, row: object): void {
  const columns = getTableColumns(table)
  for (const [field, value] of Object.entries(row))
    if (!(field in columns) && !(is(value, Param) && value.value === undefined))
      throw new ProgrammingError(`"${getTableName(table)}" has no column for "${field}"`)
}

export const dialect = new StrictDialect()

// In a query without a join, drizzle drops the table from every selected column, inside a subquery too:
// `WHERE "Product"."unitId" = "Unit"."id"` becomes `WHERE "unitId" = "id"`, which silently compares the product with
// itself. The method that does so is private, hence the cast; without its second argument it keeps the tables.
const internals = dialect as unknown as { buildSelection(fields: unknown): SQL }
const buildSelection = internals.buildSelection.bind(dialect)
internals.buildSelection = fields => buildSelection(fields)
