import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import { applyBundledMigrations, type Db, openDatabase } from '#main/runtime/index.ts'
import './programming-errors.ts'
import { temporaryFolder } from './temporary-folder.ts'

export const MIGRATIONS = join(import.meta.dirname, '../../database/migrations')

const open: Db[] = []
afterAll(() => {
  for (const db of open) db.close()
})

// migrated once for all tests of a file: every copy after it costs next to nothing
let migrated: Buffer | undefined

/** A database of its own, as a first start leaves it. */
export function openTestDatabase(): Db {
  const file = join(temporaryFolder(), 'test.db')
  if (migrated) writeFileSync(file, migrated)
  else applyBundledMigrations(file, MIGRATIONS)
  migrated ??= readFileSync(file)
  const db = openDatabase(file)
  db.execute('PRAGMA synchronous = OFF')
  open.push(db)
  return db
}
