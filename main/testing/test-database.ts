import { readdirSync, readFileSync } from 'node:fs'
import { type Db, openDatabase } from '#main/runtime/index.ts'

const migrations = new URL('../../database/migrations/', import.meta.url)
let scripts: readonly string[] | undefined

/** An empty database in memory, as the migrations leave it. */
export function openTestDatabase(): Db {
  scripts ??= readdirSync(migrations)
    .sort()
    .map(name => readFileSync(new URL(`${name}/migration.sql`, migrations), 'utf8'))
  const db = openDatabase(':memory:')
  for (const script of scripts) db.execute(script)
  return db
}
