import { sql } from 'drizzle-orm'
import { newId } from './columns.ts'
import type { Reader, Tx } from './database.ts'

export class SettingsRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  get(key: string): string | undefined {
    return this.#db.get<{ value: string } | undefined>(
      sql`SELECT "value" FROM "AppSetting" WHERE "key" = ${key}`,
    )?.value
  }

  // plain SQL: every change of stock moves a cursor that is kept here
  set(tx: Tx, key: string, value: string): void {
    tx.run(sql`
      INSERT INTO "AppSetting" ("id", "key", "value") VALUES (${newId()}, ${key}, ${value})
      ON CONFLICT ("key") DO UPDATE SET "value" = excluded."value"`)
  }
}
