import { recordDiagnostic } from '../diagnostics/index.ts'
import { checkDatabaseConnection } from './connection-check.ts'
import type { DatabaseFileOptions } from './database-file.ts'
import { createDatabaseRuntime, type DatabaseRuntime } from './database-runtime.ts'
import { ensureDatabaseReady, type MigrationOptions } from './ensure-database-ready.ts'

export type DatabaseOptions = DatabaseFileOptions & MigrationOptions

/** Opens, migrates and checks a database; closes it again on failure. */
export function openReadyDatabase(options: DatabaseOptions): DatabaseRuntime {
  const runtime = createDatabaseRuntime(options)
  recordDiagnostic('info', 'database', `Using SQLite file at ${runtime.filePath}`)
  try {
    ensureDatabaseReady(runtime, options)
    const { state, message } = checkDatabaseConnection(runtime)
    if (state !== 'connected') throw new Error(message)
    return runtime
  } catch (failure) {
    runtime.disconnect()
    throw failure
  }
}
