import type { SQL } from 'drizzle-orm'
import { SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'

export const dialect = new SQLiteSyncDialect()

// In a query without a join, drizzle drops the table from every selected column, inside a subquery too:
// `WHERE "Product"."unitId" = "Unit"."id"` becomes `WHERE "unitId" = "id"`, which silently compares the product with
// itself. The method that does so is private, hence the cast; without its second argument it keeps the tables.
const internals = dialect as unknown as { buildSelection(fields: unknown): SQL }
const buildSelection = internals.buildSelection.bind(dialect)
internals.buildSelection = fields => buildSelection(fields)
