/*
 * Runs real migration scripts against files in temporary folders and reads the result back through
 * separate connections. `shop` builds such a folder and returns the functions that the tests work
 * with: they ship a script, migrate, query, and often ship and migrate again to play a later
 * version. What counts in most cases is the pair of lists that a run returns, together with the
 * records in `_schema_migrations`.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createDatabaseRuntime } from './database-runtime.ts'
import { ensureDatabaseReady } from './ensure-database-ready.ts'
import { applyBundledMigrations } from './migrations.ts'

const ORDER_DELIVERY = '20261112000000_hybrid_order_delivery'

function shop(scripts: Record<string, string>) {
  const root = temporaryFolder()
  const folder = join(root, 'database', 'migrations')
  const file = join(root, 'shop.db')
  // Shipping a name a second time overwrites its script, which is how a test repairs a faulty
  // migration.
  const ship = (name: string, script: string) => {
    mkdirSync(join(folder, name), { recursive: true })
    writeFileSync(join(folder, name, 'migration.sql'), script)
  }
  for (const [name, script] of Object.entries(scripts)) ship(name, script)
  return {
    root,
    folder,
    file,
    ship,
    migrate: () => applyBundledMigrations(file, folder),
    query(statement: string) {
      const connection = new DatabaseSync(file)
      try {
        return connection.prepare(statement).all()
      } finally {
        connection.close()
      }
    },
  }
}

const RECORDS = 'SELECT "migration_name", "finished_at" IS NOT NULL AS "done" FROM "_schema_migrations"'

test('runs new migrations in the order of their names, and skips other entries', () => {
  // The row comes first here but needs the table, so this passes only if the names are sorted.
  const { folder, migrate, ship } = shop({
    '20270102000000_a_row': 'INSERT INTO "Tea" VALUES (1)',
    '20270101000000_table': 'CREATE TABLE "Tea" ("n" INTEGER) STRICT',
  })
  // A folder without a `migration.sql` appears neither among the applied nor among the skipped.
  mkdirSync(join(folder, '20270103000000_empty'))
  writeFileSync(join(folder, 'notes.txt'), 'not a migration')
  const first = ['20270101000000_table', '20270102000000_a_row']
  expect(migrate()).toEqual({ applied: first, skipped: [] })

  ship('20270104000000_later', 'INSERT INTO "Tea" VALUES (2)')
  expect(migrate()).toEqual({ applied: ['20270104000000_later'], skipped: first })
})

test('a missing migrations folder fails the start', () => {
  // With no scripts shipped, the migrations folder itself is never created.
  const { file, folder } = shop({})
  expect(() => applyBundledMigrations(file, folder)).toThrow(`Migration directory was not found: ${folder}`)
})

// The first fault stops the script itself. The second gets through it, because foreign keys are
// not enforced on this connection, and is found by the check before the commit.
test.each([
  ['a faulty statement', 'INSERT INTO "Nowhere" VALUES (1)', /no such table/],
  ['a reference to a missing row', `INSERT INTO "Cup" VALUES ('none')`, /Cup refers to a missing row of Tea/],
])('a script that fails by %s is rolled back, and runs again once it is fixed', (_case, fault, failure) => {
  const { migrate, query, ship } = shop({
    '20270101_tables':
      'CREATE TABLE "Tea" ("id" TEXT UNIQUE) STRICT; CREATE TABLE "Cup" ("tea" TEXT REFERENCES "Tea" ("id")) STRICT',
    '20270102_faulty': `CREATE TABLE "Half" ("n" INTEGER) STRICT; ${fault}`,
  })
  expect(migrate).toThrow(failure)
  expect(query(RECORDS)).toEqual([{ migration_name: '20270101_tables', done: 1 }])
  // "Half" was created before the fault, in the same transaction, so it has to be gone as well.
  expect(query(`SELECT "name" FROM "sqlite_schema" WHERE "name" = 'Half'`)).toEqual([])

  ship('20270102_faulty', 'CREATE TABLE "Half" ("n" INTEGER) STRICT')
  expect(migrate().applied).toEqual(['20270102_faulty'])
})

test('a table that others refer to can be rebuilt', () => {
  // With foreign keys enforced, dropping "Tea" would first delete its rows, and the cascade would
  // empty "Cup". The join finds the cup only if that did not happen.
  const { migrate, query } = shop({
    '20270101_tables': `
      CREATE TABLE "Tea" ("id" TEXT UNIQUE) STRICT;
      CREATE TABLE "Cup" ("tea" TEXT REFERENCES "Tea" ("id") ON DELETE CASCADE) STRICT;
      INSERT INTO "Tea" VALUES ('mint'); INSERT INTO "Cup" VALUES ('mint')`,
    '20270102_rebuild': `
      CREATE TABLE "NewTea" ("id" TEXT UNIQUE, "price" INTEGER NOT NULL DEFAULT 0) STRICT;
      INSERT INTO "NewTea" ("id") SELECT "id" FROM "Tea";
      DROP TABLE "Tea"; ALTER TABLE "NewTea" RENAME TO "Tea"`,
  })
  migrate()
  expect(query('SELECT "tea", "price" FROM "Cup" JOIN "Tea" ON "id" = "tea"')).toEqual([
    { tea: 'mint', price: 0 },
  ])
})

test('an older database is backed up before the order-delivery migration, a new or empty one is not', () => {
  const fresh = shop({ [ORDER_DELIVERY]: 'CREATE TABLE "Inbox" ("n" INTEGER) STRICT' })
  const paths = { installed: false, projectRoot: fresh.root, userDataPath: fresh.root, resourcesPath: '' }
  const runtime = createDatabaseRuntime(paths)
  // The file exists but has no bytes, and a size of zero counts as new, so no copy is made.
  writeFileSync(runtime.filePath, '')
  ensureDatabaseReady(runtime, paths)
  expect(runtime.client.all(sql`SELECT * FROM "Inbox"`)).toEqual([])
  runtime.disconnect()
  expect(readdirSync(fresh.root)).not.toContain('backups')

  const older = shop({
    '20260101_table': 'CREATE TABLE "Tea" ("n" INTEGER) STRICT; INSERT INTO "Tea" VALUES (7)',
  })
  // The first run leaves a file with content. The size is looked at when a run begins, so the
  // order delivery has to be shipped for a second run to meet an older database.
  older.migrate()
  // The script empties the table, so a 7 in the copy proves that it was taken before the script
  // ran.
  older.ship(ORDER_DELIVERY, 'DELETE FROM "Tea"')
  older.migrate()
  const [copy, ...others] = readdirSync(join(older.root, 'backups'))
  expect(others).toEqual([])
  expect(copy).toMatch(/^before-hybrid-sync-\d{13}-[\da-f-]{36}\.db$/)
  const connection = new DatabaseSync(join(older.root, 'backups', String(copy)))
  expect(connection.prepare('SELECT "n" FROM "Tea"').all()).toEqual([{ n: 7 }])
  connection.close()
})

test('of the migrations that an earlier version left unfinished only the order delivery runs again', () => {
  const { file, migrate, query } = shop({
    '20260101_table': 'CREATE TABLE "Tea" ("n" INTEGER) STRICT',
    [ORDER_DELIVERY]: 'CREATE TABLE IF NOT EXISTS "Inbox" ("n" INTEGER) STRICT',
  })
  migrate()
  const connection = new DatabaseSync(file)
  // Makes both records look unfinished, with a checksum that no script would give, so that a
  // rewritten record would show.
  connection.exec(`UPDATE "_schema_migrations" SET "finished_at" = NULL, "checksum" = 'as stored'`)
  const before = connection.prepare('SELECT "id" FROM "_schema_migrations"').all()
  connection.close()

  expect(migrate()).toEqual({ applied: [ORDER_DELIVERY], skipped: ['20260101_table'] })
  // The repeated run completes its old record under the same id and does not insert a second one.
  expect(query('SELECT "id" FROM "_schema_migrations"')).toEqual(before)
  expect(query(`SELECT "checksum", "finished_at" IS NULL AS "open" FROM "_schema_migrations"`)).toEqual([
    { checksum: 'as stored', open: 1 },
    { checksum: 'as stored', open: 0 },
  ])
})
