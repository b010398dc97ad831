/*
 * Brings a database file up to the newest schema by running the scripts of a folder in the order
 * of their names, and records each one in `_schema_migrations`. A run reads the records once,
 * passes over what is settled and gives every other script a transaction of its own. When one
 * fails, those before it stay committed and the error ends the run, so the next run goes on from
 * there. `isMigrated` asks the same question of settled names through a connection that is already
 * open, without changing anything.
 */
import { createHash, randomUUID } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { sql } from 'drizzle-orm'
import { nowMs } from '../time/clock.ts'
import { writeDatabaseCopy } from './database-copy.ts'
import type { Reader } from './reader.ts'
import { defineTextFunctions } from './text-functions.ts'

const MIGRATIONS_TABLE_SQL = `CREATE TABLE IF NOT EXISTS "_schema_migrations" (
  "id" TEXT NOT NULL PRIMARY KEY,
  "checksum" TEXT NOT NULL,
  "finished_at" DATETIME,
  "migration_name" TEXT NOT NULL,
  "logs" TEXT,
  "rolled_back_at" DATETIME,
  "started_at" DATETIME NOT NULL DEFAULT CURRENT_TIMESTAMP,
  "applied_steps_count" INTEGER NOT NULL DEFAULT 0
)`

/** This migration moves open orders: an older file is backed up first, and an unfinished run is repeated. */
const ORDER_DELIVERY = '20261112000000_hybrid_order_delivery'

const RECORDED_SQL = 'SELECT "id", "migration_name", "finished_at" FROM "_schema_migrations" ORDER BY rowid'
interface Recorded {
  id: string
  migration_name: string
  finished_at: string | null
}

interface MigrationRun {
  applied: string[]
  skipped: string[]
}

/** Brings the file up to date, on a connection of its own that is closed again at the end. */
export function applyBundledMigrations(databaseFile: string, migrationsFolder: string): MigrationRun {
  // Has to be read before the connection opens, since creating the table of records gives even a
  // new file a size. A missing file and one of zero bytes both count as new.
  const isExisting = (statSync(databaseFile, { throwIfNoEntry: false })?.size ?? 0) > 0
  const names = migrationNames(migrationsFolder)
  const run: MigrationRun = { applied: [], skipped: [] }
  // SQLite ignores a change of foreign key enforcement inside a transaction, so it is switched off
  // here, before any script runs. A script can then drop and rebuild a table that others refer to.
  const connection = new DatabaseSync(databaseFile, { enableForeignKeyConstraints: false, timeout: 5000 })
  defineTextFunctions(connection)
  try {
    // NORMAL is enough here: a migration that a power cut forgets runs again
    connection.exec(`PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; ${MIGRATIONS_TABLE_SQL}`)
    const recorded = connection.prepare(RECORDED_SQL).all() as unknown as Recorded[] // its columns
    for (const name of names) {
      const script = join(migrationsFolder, name, 'migration.sql')
      if (!existsSync(script)) continue
      const row = recorded.find(each => each.migration_name === name)
      if (isSettled(name, row)) {
        run.skipped.push(name)
        continue
      }
      // The copy is made before the transaction begins, so it holds the state without this
      // migration. If it fails, the migration does not run.
      if (name === ORDER_DELIVERY && isExisting) copyBeforeOrderDelivery(connection, databaseFile)
      applyMigration(connection, name, readFileSync(script, 'utf8'), row?.id)
      run.applied.push(name)
    }
    return run
  } finally {
    connection.close()
  }
}

/** Uses the open connection, so that a start with nothing to migrate reads the schema only once. */
export function isMigrated(db: Reader, migrationsFolder: string): boolean {
  // A new file has no table of records, and selecting from it would throw.
  if (!db.get(sql`SELECT 1 FROM "sqlite_schema" WHERE "name" = '_schema_migrations'`)) return false
  const recorded = db.all<Recorded>(sql.raw(RECORDED_SQL))
  return migrationNames(migrationsFolder).every(name =>
    isSettled(
      name,
      recorded.find(each => each.migration_name === name),
    ),
  )
}

/**
 * No record: not settled. A record with a finishing time: settled. A record without one: settled
 * too, except for the order delivery, which runs again. Checksums play no part, so a changed
 * script with a settled record is not run.
 */
const isSettled = (name: string, row: Recorded | undefined): boolean =>
  row !== undefined && (row.finished_at !== null || name !== ORDER_DELIVERY)

function migrationNames(folder: string): string[] {
  if (!existsSync(folder)) throw new Error(`Migration directory was not found: ${folder}`)
  const entries = readdirSync(folder, { withFileTypes: true })
  return entries
    .filter(entry => entry.isDirectory())
    .map(entry => entry.name)
    .sort()
}

/** The script and its record are one transaction: a script that fails is rolled back and runs again. */
function applyMigration(connection: DatabaseSync, name: string, script: string, knownId?: string): void {
  // IMMEDIATE takes the write lock at once, so waiting for another writer happens here and not
  // halfway through the script.
  connection.exec('BEGIN IMMEDIATE')
  try {
    const id = knownId ?? randomUUID()
    if (knownId === undefined)
      connection
        .prepare('INSERT INTO "_schema_migrations" ("id", "checksum", "migration_name") VALUES (?, ?, ?)')
        .run(id, createHash('sha256').update(script).digest('hex'), name)
    // A script must not commit by itself: that would end the transaction before the references are
    // checked and the record is finished.
    connection.exec(script)
    refuseBrokenReferences(connection)
    connection
      .prepare(
        `UPDATE "_schema_migrations"
         SET "finished_at" = CURRENT_TIMESTAMP, "applied_steps_count" = 1 WHERE "id" = ?`,
      )
      .run(id)
    connection.exec('COMMIT')
  } catch (failure) {
    // After some errors, such as a full disk, SQLite may have rolled back by itself. A second
    // ROLLBACK would then throw and hide the real failure.
    if (connection.isTransaction) connection.exec('ROLLBACK')
    throw failure
  }
}

/**
 * Makes up for the enforcement that is off while scripts run. It looks through the whole database,
 * so a broken reference from earlier also stops a migration.
 */
function refuseBrokenReferences(connection: DatabaseSync): void {
  const broken = connection.prepare('PRAGMA foreign_key_check').get()
  if (broken) throw new Error(`A row of ${broken.table} refers to a missing row of ${broken.parent}`)
}

function copyBeforeOrderDelivery(connection: DatabaseSync, databaseFile: string): void {
  const name = `before-hybrid-sync-${nowMs()}-${randomUUID()}.db`
  writeDatabaseCopy(connection, join(dirname(databaseFile), 'backups', name))
}
