import { recordDiagnostic } from '../diagnostics/index.ts'
import { type Db, openDatabase } from './database.ts'
import {
  assertDatabaseDirectoryWritable,
  type DatabaseFileOptions,
  getDatabasePathLabel,
  resolveDatabaseFilePath,
} from './database-file.ts'

/** One database file and the one connection to it. */
export class DatabaseRuntime {
  readonly filePath: string
  readonly pathLabel: string
  #client: Db | undefined
  #disconnected = false

  constructor(filePath: string, pathLabel: string) {
    this.filePath = filePath
    this.pathLabel = pathLabel
  }

  /** Opens on first use. */
  get client(): Db {
    // a restore replaces the file after `disconnect`: late callers must not write to the new one
    if (this.#disconnected) throw new Error('The database has been disconnected')
    this.#client ??= openDatabase(this.filePath)
    return this.#client
  }

  /** Ends the reads that run apart. Call it before `disconnect`, so that nothing else holds the file then. */
  async stopReads(): Promise<void> {
    await this.#client?.stopReads()
  }

  /** Closes the connection so that migrations can run; `client` reopens it on its next use. */
  release(): void {
    this.#client?.close()
    this.#client = undefined
  }

  disconnect(): void {
    this.#disconnected = true
    this.release()
  }
}

export function createDatabaseRuntime(options: DatabaseFileOptions): DatabaseRuntime {
  const filePath = resolveDatabaseFilePath(options)
  assertDatabaseDirectoryWritable(filePath)
  return new DatabaseRuntime(filePath, getDatabasePathLabel(options.installed))
}

export function disconnectDatabase(runtime: DatabaseRuntime): void {
  runtime.disconnect()
  recordDiagnostic('info', 'database', 'SQLite connection closed')
}
