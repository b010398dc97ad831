/*
 * Prepares the open database for work and reports its state. `connectDatabase` throws on failure,
 * while `checkDatabaseConnection` runs it after testing the folder and turns failures of either
 * step into a status with a message. Both can run again on the same database: the settings are
 * applied anew and the system row is inserted only if it is absent.
 */
import { dirname } from 'node:path'
import { sql } from 'drizzle-orm'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { recordDiagnostic, recordError } from '../diagnostics/index.ts'
import { isoNow } from '../time/clock.ts'
import type { Db } from './database.ts'
import { assertDatabaseDirectoryWritable } from './database-file.ts'
import type { DatabaseRuntime } from './database-runtime.ts'
import { findRow } from './rows.ts'
import { appMetadata } from './tables.ts'

// all but the first belong to the connection, not to the file
export const SQLITE_PERFORMANCE_PRAGMAS = [
  'PRAGMA journal_mode = WAL',
  // NORMAL can forget the last commits after a power cut, whose invoice numbers customers already hold
  'PRAGMA synchronous = FULL',
  'PRAGMA temp_store = MEMORY',
  'PRAGMA cache_size = -64000',
  'PRAGMA foreign_keys = ON',
] as const

/**
 * Runs at each connect, because a new connection starts without most of these settings.
 */
function configureSqlitePerformance({ client }: DatabaseRuntime): void {
  for (const pragma of SQLITE_PERFORMANCE_PRAGMAS) client.execute(pragma)
  recordDiagnostic('info', 'database', 'SQLite performance pragmas applied')
}

/** Throws what SQLite says when the database can't be worked on. */
export function connectDatabase(runtime: DatabaseRuntime): void {
  // A trivial query comes first, so a connection that can't answer fails before any setting is
  // changed.
  runtime.client.get(sql`SELECT 1`)
  configureSqlitePerformance(runtime)
  ensureSystemRow(runtime.client)
  recordDiagnostic('info', 'database', `SQLite connection verified at ${runtime.filePath}`)
}

export function checkDatabaseConnection(runtime: DatabaseRuntime): DatabaseStatus {
  const { filePath, pathLabel } = runtime
  const base = { database: 'sqlite', pathLabel, filePath, checkedAt: isoNow() } as const
  try {
    // Tested apart from the connection so that the message can name the folder. The folder is
    // created if it is missing, so this fails only when it can't be made or written to.
    assertDatabaseDirectoryWritable(filePath)
  } catch (failure) {
    recordError('database', failure)
    const reason = failure instanceof Error && failure.message ? ` (${failure.message})` : ''
    const message = `Database directory is not writable: ${dirname(filePath)}${reason}`
    return { ...base, state: 'unavailable', message }
  }
  try {
    connectDatabase(runtime)
    // Connecting reads little of the file and can succeed although an earlier read met damage, so
    // the remembered flag is asked as well.
    if (runtime.client.isDamaged)
      return { ...base, state: 'unavailable', message: `Part of ${filePath} is damaged` }
    return { ...base, state: 'connected', message: `SQLite ready at ${filePath}` }
  } catch (failure) {
    recordError('database', failure)
    const message =
      failure instanceof Error ? `${failure.name}: ${failure.message}` : 'Database connection failed'
    return { ...base, state: 'unavailable', message }
  }
}

/**
 * An existing row is left as it is, with whatever `schemaVersion` it holds.
 */
function ensureSystemRow(client: Db): void {
  if (findRow(client, appMetadata, 'system')) return
  client.transaction(tx => tx.insert(appMetadata).values({ id: 'system', schemaVersion: 'phase0' }).run())
}
