/*
 * Checks reads that run on a thread of their own, by comparing what arrives with what was stored
 * or computed. The first two tests cover both forms of result, records and packed rows. The last
 * one writes while a long read is in progress, then stops the reads and looks at what is left on
 * disk.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { openDatabase, packed } from './database.ts'
import { appSettings } from './tables.ts'

/**
 * SQLite counts the rows up itself, so a test can make a read as long as it needs without storing
 * anything. The row 1 comes before the condition, so a count below 1 still gives one row.
 */
const manyRows = (count: number) => sql<{ n: number }>`
  WITH RECURSIVE "Numbers"("n") AS (SELECT 1 UNION ALL SELECT "n" + 1 FROM "Numbers" WHERE "n" < ${count})
  SELECT "n" FROM "Numbers"`

test('reads of both kinds arrive whole, and see what is committed', async () => {
  const db = openTestDatabase()
  db.transaction(tx => tx.insert(appSettings).values({ key: 'a', value: 'b' }).run())
  const settings = db
    .select({ setting: { key: appSettings.key, value: appSettings.value } })
    .from(appSettings)
  // The thread sends plain rows in batches of 1000, so these 2500 come as 1000, 1000 and 500 and
  // must be joined in order.
  const [stored, numbers] = await db.readApart(settings, manyRows(2500))
  expect(stored).toEqual([{ setting: { key: 'a', value: 'b' } }])
  expect(numbers.map(({ n }) => n)).toEqual(Array.from({ length: 2500 }, (_, index) => index + 1))
  await expect(db.readApart(sql`SELECT * FROM "Nowhere"`)).rejects.toThrow('no such table')
  // The thread opens its connection read-only, so SQLite itself refuses this.
  await expect(db.readApart(sql`DELETE FROM "AppSetting"`)).rejects.toThrow('readonly')
})

test('packed rows are read slice by slice, or all at once', async () => {
  const db = openTestDatabase()
  const [rows, expected] = await db.readApart(packed(manyRows(620)), manyRows(620))
  expect(rows.length).toBe(620)
  for (const [from, to] of [
    [0, 250],
    [249, 501],
    [600, 900],
    [620, 620],
  ] as const)
    expect(rows.slice(from, to)).toEqual(expected.slice(from, to))
  expect(JSON.parse(JSON.stringify(rows))).toEqual(expected)
})

test('the service works on while a read takes long, and ending the reads frees the file', async () => {
  const file = join(temporaryFolder(), 'shop.db')
  await openTestDatabase().copyTo(file)
  const db = openDatabase(file)
  db.execute('PRAGMA journal_mode = WAL')
  // The expectation is attached before the first pause, so the rejection has a handler whenever it
  // comes.
  const isRefused = expect(db.readApart(sql`SELECT count(*) FROM (${manyRows(5_000_000)})`)).rejects.toThrow(
    'The database was closed',
  )
  await pause(200)
  const start = performance.now()
  db.transaction(tx => tx.insert(appSettings).values({ key: 'a', value: 'b' }).run())
  expect(performance.now() - start).toBeLessThan(100)
  await Promise.all([db.stopReads(), isRefused])
  db.close()
  // a request that had waited for something else comes too late to open the file again: a restore may replace it
  await expect(db.readApart(manyRows(1))).rejects.toThrow('The database was closed')
  expect(existsSync(`${file}-wal`)).toBe(false)
})
