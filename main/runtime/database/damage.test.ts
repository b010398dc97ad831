/*
 * Checks that damage in a database file is recognised and remembered, and that other failures
 * aren't taken for it. One test lets a child process read from a failing disk; another spoils a
 * page of a closed file and then reads it in each way the database offers. The last one feeds bare
 * SQLite codes to `isDamage`.
 */
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import { noFailingDisk, onFailingDisk } from '#main/testing/failing-disk/failing-disk.ts'
import { spoilPages } from '#main/testing/failing-disk/spoil-pages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { isDamage } from './damaged-database.ts'
import { type Db, openDatabase } from './database.ts'
import { applyBundledMigrations } from './migrations.ts'
import { appSettings } from './tables.ts'

const CHILD = join(import.meta.dirname, 'failing-disk.child.ts')

/** A closed database with a few hundred pages of settings, and one of these pages. */
function closedDatabase() {
  const file = join(temporaryFolder(), 'shop.db')
  applyBundledMigrations(file, MIGRATIONS)
  const db = openDatabase(file)
  db.transaction(tx => {
    // A thousand values of a thousand characters make about 1 MB, enough for pages near the end of
    // the file to hold settings.
    for (let n = 0; n < 1000; n++)
      tx.insert(appSettings)
        .values({ key: `${n}`, value: 'x'.repeat(1000) })
        .run()
  })
  // The last page's number equals the page count; the returned page lies five before it.
  const { page } = db.get<{ page: number }>(sql`SELECT "page_count" AS "page" FROM pragma_page_count`)
  db.close()
  return { file, page: page - 5 }
}

test.skipIf(noFailingDisk).each(['cut off', 'unreadable'])(
  'reading a part of the open database that is %s fails as damage, and the process goes on',
  how => {
    const { file, page } = closedDatabase()
    // The failing disk is set up through the environment, so it affects the child alone. A child
    // that crashes or exits with an error makes this call throw, which is how the test knows that
    // the process went on.
    const answer = execFileSync(process.execPath, [CHILD, file, how, `${page}`], {
      env: onFailingDisk(),
      encoding: 'utf8',
    })
    expect(answer.trim()).toBe('damage')
  },
)

test.each<[string, (db: Db) => unknown]>([
  ['a query', db => db.select().from(appSettings).all()],
  ['a remembered read', db => db.remember('all', [appSettings], () => db.select().from(appSettings).all())],
  ['a transaction', db => db.transaction(tx => tx.update(appSettings).set({ value: '' }).run())],
  ['maintenance', db => db.execute('REINDEX; VACUUM')],
  ['a read on a thread of its own', db => db.readApart(db.select().from(appSettings))],
  [
    'a bulk read',
    db => {
      // `using` closes the reader even though the read throws.
      using reader = db.openBulkReader()
      reader.select().from(appSettings).all()
    },
  ],
])('damage that %s meets is known from then on', async (_, read) => {
  const { file, page } = closedDatabase()
  spoilPages(file, [page])
  const db = openDatabase(file)
  onTestFinished(() => db.close())
  // Work that doesn't touch the spoiled page still succeeds, and the missing table below fails
  // without being damage, so neither may set the flag.
  db.transaction(tx => tx.run(sql`SELECT 1`))
  expect(() => db.execute('SELECT * FROM "Nowhere"')).toThrow()
  expect(db.isDamaged).toBe(false)
  // The async wrapper turns a synchronous throw into a rejection, so both kinds of read end in the
  // same `catch`. If the read succeeds, its result lands in `failure` and the next check fails.
  const failure = await (async () => read(db))().catch(failure => failure)
  expect(isDamage(failure)).toBe(true)
  expect(db.isDamaged).toBe(true)
})

// The low byte can't decide here: 266, 8458, 778 and 1034 all reduce to 10 under `& 0xff`, yet
// only the first two are damage, so the extended code has to be compared.
test.each([
  ['a block that Windows cannot read', 266, true],
  ['a block that fails while a transaction begins', 8458, true],
  ['a full disk', 13, false],
  ['a lock', 5, false],
  ['missing rights', 8, false],
  ['a failed write', 778, false],
  ['a failed flush', 1034, false],
])('whether %s is damage', (_, errcode, expected) => {
  expect(isDamage(Object.assign(new Error('disk I/O error'), { errcode }))).toBe(expected)
})
