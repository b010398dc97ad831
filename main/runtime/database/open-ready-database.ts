/*
 * Takes one runtime through creation, migration and connection, and hands it to the caller, who
 * then has to disconnect it, only if every step succeeds.
 */
import { recordDiagnostic } from '../diagnostics/index.ts'
import { connectDatabase } from './connection-check.ts'
import { DamagedDatabase, isDamage } from './damaged-database.ts'
import type { DatabaseFileOptions } from './database-file.ts'
import { createDatabaseRuntime, type DatabaseRuntime } from './database-runtime.ts'
import { ensureDatabaseReady, type MigrationOptions } from './ensure-database-ready.ts'

export type DatabaseOptions = DatabaseFileOptions & MigrationOptions

/** Opens, migrates and checks a database; closes it again on failure. Throws a `DamagedDatabase` if the file is one. */
export function openReadyDatabase(options: DatabaseOptions): DatabaseRuntime {
  const runtime = createDatabaseRuntime(options)
  // Recorded before the steps that can fail, so the diagnostics name the file even when the start
  // does not succeed.
  recordDiagnostic('info', 'database', `Using SQLite file at ${runtime.filePath}`)
  try {
    ensureDatabaseReady(runtime, options)
    connectDatabase(runtime)
    return runtime
  } catch (failure) {
    // The caller never gets this runtime, so nobody else could close it.
    runtime.disconnect()
    throw isDamage(failure) ? new DamagedDatabase(runtime.filePath, failure) : failure
  }
}
