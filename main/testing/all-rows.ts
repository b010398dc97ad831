import { sql } from 'drizzle-orm'
import type { Db } from '#main/runtime/index.ts'

/** Every row of the database by table, to show that a request wrote nothing. */
export const allRows = (db: Db): Record<string, unknown[]> =>
  Object.fromEntries(
    db
      .all<{ name: string }>(sql`SELECT "name" FROM "sqlite_schema" WHERE "type" = 'table'`)
      .map(({ name }) => [name, db.all(sql`SELECT * FROM ${sql.identifier(name)}`)]),
  )
