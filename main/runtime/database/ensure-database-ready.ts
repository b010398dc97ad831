import { join } from 'node:path'
import { attempt, recordDiagnostic } from '../diagnostics/index.ts'
import type { Db } from './database.ts'
import type { DatabaseRuntime } from './database-runtime.ts'
import { healMissingImageColumns } from './heal-columns.ts'
import { applyBundledMigrations, isMigrated } from './migrations.ts'

export interface MigrationOptions {
  installed: boolean
  projectRoot: string
  resourcesPath: string
  /** Sets the uniform VAT rate on every product; returns how many changed. */
  syncProductVat?: (client: Db) => number
}

const resolveMigrationsDirectory = (options: MigrationOptions): string =>
  join(options.installed ? options.resourcesPath : options.projectRoot, 'database', 'migrations')

/** Brings the file's schema up to date; fails when a migration or the connection does. */
export function ensureDatabaseReady(runtime: DatabaseRuntime, options: MigrationOptions): void {
  const migrations = resolveMigrationsDirectory(options)
  if (!isMigrated(runtime.client, migrations)) {
    runtime.release()
    const { applied } = applyBundledMigrations(runtime.filePath, migrations)
    if (applied.length > 0)
      recordDiagnostic('info', 'database', `Applied ${applied.length} bundled migration(s)`)
  }

  const { client } = runtime
  attempt('database-heal', () => healMissingImageColumns(runtime))
  alignProductVat(client, options)
}

/** A failure is logged and doesn't stop the start. */
export function alignProductVat(client: Db, { syncProductVat }: MigrationOptions): void {
  attempt('database-vat-sync', () => {
    const changed = syncProductVat?.(client) ?? 0
    if (changed > 0) recordDiagnostic('info', 'database', `Set the uniform VAT rate on ${changed} product(s)`)
  })
}
