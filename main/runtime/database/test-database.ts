import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { type Db, openDatabase } from './database.ts'
import { applyBundledMigrations } from './migrations.ts'

export const MIGRATIONS = join(import.meta.dirname, '../../../database/migrations')

/** A folder for the running test alone. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

// migrated once for all tests of a file: every copy after it costs next to nothing
let migrated: Buffer | undefined

/** A database of its own for the running test, as a first start leaves it. */
export function openTestDatabase(): Db {
  const file = join(temporaryFolder(), 'test.db')
  if (migrated) writeFileSync(file, migrated)
  else applyBundledMigrations(file, MIGRATIONS)
  migrated ??= readFileSync(file)
  const db = openDatabase(file)
  db.execute('PRAGMA synchronous = OFF')
  onTestFinished(() => db.close())
  return db
}
