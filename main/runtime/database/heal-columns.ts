/*
 * Restores the optional image columns in an existing database and reports each one it adds. It
 * goes through a fixed list, so a second run finds nothing to do.
 */
import { sql } from 'drizzle-orm'
import { recordDiagnostic } from '../diagnostics/index.ts'
import type { DatabaseRuntime } from './database-runtime.ts'

const HEAL_COLUMNS = [
  ['Product', 'imageMimeType'],
  ['Product', 'imageData'],
  ['CompanyProfile', 'logoMimeType'],
  ['CompanyProfile', 'logoData'],
] as const

/** Adds the image columns that older databases lack; a missing table is skipped. */
export function healMissingImageColumns({ client }: DatabaseRuntime): string[] {
  const healed: string[] = []
  for (const [table, column] of HEAL_COLUMNS) {
    const columns = client.all<{ name: string }>(sql`SELECT "name" FROM pragma_table_info(${table})`)
    // An unknown table gives no rows here, and altering it would fail; a column already present
    // would fail as a duplicate.
    if (columns.length === 0 || columns.some(({ name }) => name === column)) continue
    client.execute(`ALTER TABLE "${table}" ADD COLUMN "${column}" TEXT`)
    recordDiagnostic('warn', 'database', `Healed missing column ${table}.${column}`)
    healed.push(`${table}.${column}`)
  }
  return healed
}
