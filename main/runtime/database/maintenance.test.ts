/*
 * Checks when a file is compacted and when the statistics for the query planner are renewed. The
 * vacuum tests go from the bare decision to a real file, whose size and diagnostics show what
 * happened. The statistics test drives the hourly job with a test clock and reads `sqlite_stat1`,
 * where the first number is the row count at the last analysis and the second the average number
 * of rows for one key.
 */
import { statSync } from 'node:fs'
import { sql } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { getDiagnostics } from '../diagnostics/index.ts'
import { BackgroundJobs } from '../time/background-jobs.ts'
import { createDatabaseRuntime } from './database-runtime.ts'
import { isWorthVacuum, keepStatisticsFresh, refreshStatistics, runSqliteMaintenance } from './maintenance.ts'
import { GB, MB } from './storage-status.ts'

const pagesOf = (megabytes: number) => (megabytes * MB) / 4096

// Every limit is strict. For 40 MB the disk needs more than 2 * 40 MB + 1 GB free: exactly that
// much is refused, one byte more is enough.
test.each([
  ['a small file', 19, 0.5, 100 * GB, false],
  ['few free pages', 40, 0.25, 100 * GB, false],
  ['no room for the copy', 40, 0.3, 80 * MB + GB, false],
  ['an unknown disk', 40, 0.3, null, false],
  ['many free pages and just enough room', 40, 0.3, 80 * MB + GB + 1, true],
])('%s: %d MB with %d of it free', (_case, size, share, freeBytes, expected) => {
  const pages = pagesOf(size)
  expect(isWorthVacuum({ pages, freePages: pages * share, pageSize: 4096 }, freeBytes)).toBe(expected)
})

test('a file that is mostly empty gets shorter', () => {
  const runtime = createDatabaseRuntime({
    installed: false,
    userDataPath: temporaryFolder(),
    projectRoot: '',
  })
  onTestFinished(() => runtime.disconnect())
  // Deleting the large blob puts its pages on the free list without shortening the file; the
  // one-byte row stays.
  runtime.client.execute(`
    PRAGMA journal_mode = WAL; PRAGMA synchronous = OFF;
    CREATE TABLE "Photo" ("bytes" BLOB) STRICT;
    INSERT INTO "Photo" VALUES (zeroblob(${24 * MB})), (x'00');
    DELETE FROM "Photo" WHERE length("bytes") > 1`)
  runSqliteMaintenance(runtime, 100 * GB)
  expect(statSync(runtime.filePath).size).toBeLessThan(MB)
  // The figures are read before VACUUM, so the message still tells of 24 MB although the file is
  // short by now.
  expect(getDiagnostics()[0]?.message).toMatch(
    /^maintenance brisk-counter\.db: 24 MB, 6\d{3} free pages, vacuumed \(\d+ ms\)$/,
  )

  runSqliteMaintenance(runtime, 100 * GB)
  expect(getDiagnostics()[0]?.message).toMatch(/: 0 MB, 0 free pages \(\d+ ms\)$/)
})

test('a table that was analysed while nearly empty is analysed again within an hour; a large one waits for the start', async () => {
  using clock = testClock()
  const db = openTestDatabase()
  db.execute(`
    CREATE TABLE "Line" ("saleId" INTEGER, "name" TEXT) STRICT; CREATE INDEX "Line_saleId" ON "Line" ("saleId");
    INSERT INTO "Line" VALUES (0, 'Tea'), (0, 'Bread'), (0, 'Rice')`)
  refreshStatistics(db)
  keepStatisticsFresh(db, new BackgroundJobs())
  const addLines = (count: number) =>
    db.execute(`WITH RECURSIVE "Row" ("i") AS (SELECT 1 UNION ALL SELECT "i" + 1 FROM "Row" WHERE "i" < ${count})
      INSERT INTO "Line" SELECT "i", 'Tea' FROM "Row"`)
  // The last analysis saw 3 rows, so the job looks for a row at offset 30 and finds one.
  addLines(1000)
  const statistics = () =>
    db.get<{ stat: string }>(sql`SELECT "stat" FROM "sqlite_stat1" WHERE "idx" = 'Line_saleId'`).stat
  expect(statistics()).toBe('3 3')
  await clock.advance(3_600_000)
  expect(statistics()).toBe('1003 1')
  // The table now has 21,003 rows, more than ten times 1003, but the hourly job leaves out tables
  // that were analysed with 1000 rows or more.
  addLines(20_000)
  await clock.advance(3_600_000)
  expect(statistics()).toBe('1003 1')
  refreshStatistics(db)
  expect(statistics()).toMatch(/^21003 /)
})
