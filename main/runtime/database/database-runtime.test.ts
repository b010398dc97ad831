/*
 * Takes a database file through its life on real SQLite files in temporary folders: resolving its
 * path, migrating it, checking the connection and closing it for good. A runtime opens its
 * connection on first use, gives it up while migrations run, and refuses to reopen after a
 * disconnect. The diagnostics, read newest first, show which steps ran, so the order of calls
 * matters.
 */
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { join, normalize } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import { databaseStatusSchema } from '#contract/runtime.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { getDiagnostics } from '../diagnostics/index.ts'
import { checkDatabaseConnection } from './connection-check.ts'
import { resolveDatabaseFilePath } from './database-file.ts'
import { createDatabaseRuntime, disconnectDatabase } from './database-runtime.ts'
import { ensureDatabaseReady } from './ensure-database-ready.ts'
import { appMetadata } from './tables.ts'

const projectRoot = join(import.meta.dirname, '../../..')
const migrations = { installed: false, projectRoot, resourcesPath: '' }

/**
 * The default folder doesn't exist beforehand, so creating a runtime has to create it too.
 * Disconnecting again after a test that already did so finds no client left to close.
 */
function createRuntime(userDataPath = join(temporaryFolder(), 'new', 'folder')) {
  const runtime = createDatabaseRuntime({ installed: false, userDataPath, projectRoot })
  onTestFinished(() => runtime.disconnect())
  return runtime
}

/** The messages of the newest entries, oldest first. */
const lastMessages = (count: number) =>
  getDiagnostics()
    .slice(0, count)
    .map(entry => entry.message)
    .reverse()

// An undefined and an empty override both fall back to the user data folder. A relative one starts
// from the project root: 'checks/shop.db' under '/app' becomes '/app/checks/shop.db'.
test.each([
  [undefined, '/data/brisk-counter.db'],
  ['', '/data/brisk-counter.db'],
  ['/other/shop.db', '/other/shop.db'],
  ['checks/shop.db', '/app/checks/shop.db'],
])('with the override %j the database is %s', (databaseFileOverride, path) => {
  const options = { userDataPath: '/data', projectRoot: '/app', databaseFileOverride }
  expect(normalize(resolveDatabaseFilePath(options))).toBe(normalize(path))
})

test('a first start creates the database, and later starts find it ready', () => {
  const first = createRuntime()
  ensureDatabaseReady(first, migrations)
  expect(lastMessages(1)).toEqual([expect.stringMatching(/^Applied \d+ bundled migration\(s\)$/)])
  const status = checkDatabaseConnection(first)
  expect(databaseStatusSchema.parse(status)).toMatchObject({
    state: 'connected',
    pathLabel: '.data/brisk-counter.db',
    message: `SQLite ready at ${first.filePath}`,
  })
  expect(first.client.select().from(appMetadata).all()).toMatchObject([
    { id: 'system', schemaVersion: 'phase0' },
  ])
  // Unlike WAL mode, the synchronous setting isn't stored in the file but belongs to a connection,
  // so it must be read through the runtime's own client.
  expect(first.client.get(sql`SELECT * FROM pragma_journal_mode, pragma_synchronous`)).toEqual({
    journal_mode: 'wal',
    synchronous: 2,
  })
  disconnectDatabase(first)

  // The absolute override leads back to the first file, so '/unused' plays no part and `installed`
  // changes only the label.
  const second = createDatabaseRuntime({
    installed: true,
    userDataPath: '/unused',
    projectRoot,
    databaseFileOverride: first.filePath,
  })
  onTestFinished(() => second.disconnect())
  ensureDatabaseReady(second, migrations)
  expect(checkDatabaseConnection(second)).toMatchObject({
    state: 'connected',
    pathLabel: 'userData/brisk-counter.db',
  })
  // The oldest of the three comes from closing the first runtime, the others from the second. An
  // applied migration would have logged an entry among them.
  expect(lastMessages(3)).toEqual([
    'SQLite connection closed',
    'SQLite performance pragmas applied',
    expect.stringMatching(/^SQLite connection verified at /),
  ])
})

test('a disconnected database stays closed', () => {
  const runtime = createRuntime()
  ensureDatabaseReady(runtime, migrations)
  // Taken before the disconnect, because the getter throws afterwards. This client then fails
  // because its connection is closed, the runtime because it refuses to open another.
  const { client } = runtime
  disconnectDatabase(runtime)
  expect(() => client.select().from(appMetadata).all()).toThrow()
  expect(checkDatabaseConnection(runtime)).toMatchObject({
    state: 'unavailable',
    message: 'Error: The database has been disconnected',
  })
  expect(existsSync(`${runtime.filePath}-wal`)).toBe(false)
})

test('a folder that cannot hold the database makes it unavailable', () => {
  const folder = join(temporaryFolder(), 'data')
  const runtime = createRuntime(folder)
  rmSync(folder, { recursive: true })
  writeFileSync(folder, 'a file in its place')
  expect(checkDatabaseConnection(runtime)).toMatchObject({
    state: 'unavailable',
    message: expect.stringMatching(/^Database directory is not writable: .+data \(.+\)$/),
  })
})

test('missing image columns are healed, and neither that nor the VAT step can stop the start', () => {
  const runtime = createRuntime()
  ensureDatabaseReady(runtime, migrations)
  runtime.client.execute('ALTER TABLE "Product" DROP COLUMN "imageData"')
  ensureDatabaseReady(runtime, { ...migrations, syncProductVat: () => 3 })
  expect(lastMessages(2)).toEqual([
    'Healed missing column Product.imageData',
    'Set the uniform VAT rate on 3 product(s)',
  ])
  // The query would fail if the column were still missing; an empty table gives no rows.
  expect(runtime.client.all(sql`SELECT "imageData" FROM "Product"`)).toEqual([])

  const syncProductVat = () => {
    throw new Error('no such table')
  }
  ensureDatabaseReady(runtime, { ...migrations, syncProductVat })
  expect(getDiagnostics()[0]).toMatchObject({ scope: 'database-vat-sync', message: 'no such table' })
})
