/*
 * Kills a child process again and again while it writes to one SQLite file, then reads that file
 * from here to see what survived. The child learns its task and its paths from its arguments, and
 * `query` opens and closes a connection for each statement, so none stays open here while a child
 * runs. Both tests carry state from round to round, because each child goes on from what the
 * killed one left.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { applyBundledMigrations } from './migrations.ts'

const CHILD = join(import.meta.dirname, 'killed-process.child.ts')

function query(file: string, statement: string): Record<string, unknown>[] {
  const connection = new DatabaseSync(file)
  try {
    return connection.prepare(statement).all()
  } finally {
    connection.close()
  }
}

test('a killed process leaves every answered transaction, and no half of one', async () => {
  const file = join(temporaryFolder(), 'shop.db')
  applyBundledMigrations(file, MIGRATIONS)
  let stored = 0
  for (let round = 0; round < 6; round++) {
    const answered = Number((await runAndKill(CHILD, 40, 'write', file)).at(-1))
    // With 3 sales stored, the child counts 150 rows and goes on at 150 / 50 + 1 = 4, so an answer
    // has to be higher than the count of the round before.
    expect(answered).toBeGreaterThan(stored)
    const sales = query(file, 'SELECT "value", count(*) AS "lines" FROM "AppSetting" GROUP BY "value"')
    expect(sales.filter(sale => sale.lines !== 50)).toEqual([])
    // the last one may have been stored but not answered yet
    expect([answered, answered + 1]).toContain(sales.length)
    stored = sales.length
  }
  expect(query(file, 'PRAGMA integrity_check')).toEqual([{ integrity_check: 'ok' }])
})

test('a killed migration is done wholly or not at all, and the next start goes on', async () => {
  const root = temporaryFolder()
  const file = join(root, 'shop.db')
  const migrations = join(root, 'migrations')
  // Adding 10 keeps two digits, so the names run from 20270110000000_table to 20270129000000_table
  // and sort in the order of creation.
  const names = Array.from({ length: 20 }, (_, index) => `202701${index + 10}000000_table`)
  for (const name of names) {
    mkdirSync(join(migrations, name), { recursive: true })
    writeFileSync(join(migrations, name, 'migration.sql'), tableOfTwos(name))
  }

  let done: unknown[] = []
  for (let round = 0; round < 4; round++) {
    await runAndKill(CHILD, 30, 'migrate', file, migrations)
    const tables = query(file, `SELECT "name" FROM "sqlite_schema" WHERE "name" GLOB '2027*'`)
    done = tables.map(table => table.name)
    // Whatever is done has to be an unbroken beginning of the list: a gap would mean that a
    // migration was passed over.
    expect(done).toEqual(names.slice(0, done.length))
    for (const name of done)
      expect(query(file, `SELECT count(*) AS "rows", min("n") AS "n" FROM "${name}"`)).toEqual([
        { rows: 10_000, n: 2 },
      ])
  }
  expect(applyBundledMigrations(file, migrations)).toEqual({
    applied: names.slice(done.length),
    skipped: done,
  })
})

/**
 * The rows are inserted as 1 and then set to 2, so a script cut off between its statements would
 * show in the count or the minimum.
 */
const tableOfTwos = (name: string): string => `
  CREATE TABLE "${name}" ("n" INTEGER) STRICT;
  WITH RECURSIVE "Row" ("i") AS (SELECT 1 UNION ALL SELECT "i" + 1 FROM "Row" WHERE "i" < 10000)
    INSERT INTO "${name}" SELECT 1 FROM "Row";
  UPDATE "${name}" SET "n" = 2`
