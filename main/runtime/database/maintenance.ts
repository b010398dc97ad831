import { basename } from 'node:path'
import { sql } from 'drizzle-orm'
import { recordDiagnostic, recordError } from '../diagnostics/index.ts'
import type { BackgroundJobs } from '../time/background-jobs.ts'
import type { Db } from './database.ts'
import type { DatabaseRuntime } from './database-runtime.ts'
import { GB, MB } from './storage-status.ts'

interface FileFigures {
  pages: number
  freePages: number
  pageSize: number
}

/**
 * Analyses the tables that have grown or shrunk tenfold. The mask asks for all tables, with a limit on the effort:
 * without it, a table that was analysed with one row is scanned from then on, and never analysed again.
 */
export const refreshStatistics = (db: Db): void => db.execute('PRAGMA optimize = 0x10012')

const HOUR_MS = 3_600_000
/** With the statistics of so many rows, SQLite chooses its indexes well however the table grows. */
const ENOUGH_ROWS = 1000

/** A hosted shop runs for months. Started after one trial sale, it would scan all sale lines at every sale. */
export function keepStatisticsFresh(db: Db, jobs: BackgroundJobs): void {
  jobs.add({ scope: 'database-statistics', everyMs: HOUR_MS, run: () => analyseGrownSmallTables(db) })
}

/**
 * For while the till works. Large tables wait for the next start: whatever its limit, ANALYZE counts each index, which
 * takes seconds.
 */
export function analyseGrownSmallTables(db: Db): void {
  db.execute('ANALYZE "sqlite_schema"') // only creates the table of statistics
  const small = db.all<{ name: string; analysedRows: number }>(sql`
    SELECT "name", coalesce(max(CAST("stat" AS INTEGER)), 0) AS "analysedRows"
    FROM pragma_table_list LEFT JOIN "sqlite_stat1" ON "tbl" = "name"
    WHERE "schema" = 'main' AND "type" = 'table' AND "name" NOT GLOB 'sqlite_*'
    GROUP BY "name" HAVING "analysedRows" < ${ENOUGH_ROWS}`)
  for (const { name, analysedRows } of small) {
    const tenfold = sql`SELECT 1 FROM ${sql.identifier(name)} LIMIT 1 OFFSET ${analysedRows * 10}`
    if (db.get(tenfold)) db.execute(`ANALYZE "${name}"`)
  }
}

/** Optimises and checkpoints; runs VACUUM when that frees much of the file and the disk has room for the copy. */
export function runSqliteMaintenance(runtime: DatabaseRuntime, freeBytes: number | null): void {
  const start = performance.now()
  try {
    const { client } = runtime
    refreshStatistics(client)
    client.execute('PRAGMA wal_checkpoint(TRUNCATE)')
    const figures = client.get<FileFigures>(sql`
      SELECT "page_count" AS "pages", "freelist_count" AS "freePages", "page_size" AS "pageSize"
      FROM pragma_page_count, pragma_freelist_count, pragma_page_size`)
    const vacuumed = isWorthVacuum(figures, freeBytes)
    if (vacuumed) {
      // in memory, VACUUM's temporary copy would take as much RAM as the file's size
      client.execute('PRAGMA temp_store = FILE')
      try {
        client.execute('VACUUM; PRAGMA wal_checkpoint(TRUNCATE)')
      } finally {
        client.execute('PRAGMA temp_store = MEMORY')
      }
    }
    const size = Math.round((figures.pages * figures.pageSize) / MB)
    recordDiagnostic(
      'info',
      'database',
      `maintenance ${basename(runtime.filePath)}: ${size} MB, ${figures.freePages} free pages` +
        `${vacuumed ? ', vacuumed' : ''} (${Math.round(performance.now() - start)} ms)`,
    )
  } catch (failure) {
    recordError('database-maintenance', failure)
  }
}

export function isWorthVacuum(
  { pages, freePages, pageSize }: FileFigures,
  freeBytes: number | null,
): boolean {
  const size = pages * pageSize
  const copyFits = freeBytes !== null && freeBytes > 2 * size + GB
  return size > 20 * MB && freePages / pages > 0.25 && copyFits
}
