/*
 * Provokes real SQLite failures and imitates system ones, then checks which reason
 * reasonOfFailedStart gives for each. Failures of the first table pass through failureOf, which
 * buries them as a cause, so the lookup must search below the outer error. Cases expecting
 * undefined pin down that an uncertain reason stays unnamed.
 */
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, onTestFinished, test } from 'vitest'
import { BrowserUnreachable } from '#host/desktop-host.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { reasonOfFailedStart } from './start-failure.ts'

function failureOf(work: () => unknown): unknown {
  try {
    work()
  } catch (failure) {
    return new Error('The retail database could not be opened', { cause: failure })
  }
  // Stands outside the try, so work that succeeds fails the test instead of being wrapped as a
  // failure.
  throw new Error('It did not fail')
}

function openDatabase(folder = temporaryFolder()): DatabaseSync {
  // With no timeout a locked database fails at once instead of waiting for the lock.
  const db = new DatabaseSync(join(folder, 'shop.db'), { timeout: 0 })
  // Registered before the first statement, so the connection is closed even when that statement
  // throws, as in openLocked.
  onTestFinished(() => db.close())
  db.exec('CREATE TABLE IF NOT EXISTS "Sale" ("note")')
  return db
}

/**
 * At SQLite's default page size of 4096 bytes, three pages hold 12288 bytes, too few for a blob of
 * 100000.
 */
const fillDisk = () =>
  openDatabase().exec('PRAGMA max_page_count = 3; INSERT INTO "Sale" VALUES (zeroblob(100000))')
const openLocked = () => {
  const folder = temporaryFolder()
  openDatabase(folder).exec('BEGIN EXCLUSIVE')
  openDatabase(folder)
}
const writeProtected = () => openDatabase().exec('PRAGMA query_only = ON; INSERT INTO "Sale" VALUES (1)')
/**
 * Without a path inside the data folder, EACCES gives no reason, as the port case shows.
 */
const systemFailure = (code: string, path?: string) => () => {
  throw Object.assign(new Error(code), { code, path })
}
const DATA = '/data'

test.each([
  ['a full disk', fillDisk, 'The disk is full'],
  ['a full disk, found by the system', systemFailure('ENOSPC'), 'The disk is full'],
  ['a lock', openLocked, 'Another program is using the data'],
  ['a protected database', writeProtected, 'may not write to the folder'],
  ['a protected folder', systemFailure('EACCES', '/data/retail'), 'may not write to the folder'],
  ['a port without rights', systemFailure('EACCES'), undefined],
  ['a failed migration', () => openDatabase().exec('DROP TABLE "Gone"'), undefined],
])('a start that fails on %s says so', async (_, work, expected) => {
  const reason = await reasonOfFailedStart(failureOf(work), DATA)
  expect(reason?.en).toEqual(expected && expect.stringContaining(expected))
  if (reason) expect(reason.ar).toContain(DATA)
})

test.each([
  ['forbidden', 'RemoteDebuggingAllowed'],
  ['silent', 'RemoteDebuggingAllowed'],
  ['occupied', 'BrowserSignin'],
  ['blocked', 'URLAllowlist'],
] as const)(
  'a browser that is %s is a matter for the administrator, and the policy is named',
  async (obstacle, policy) => {
    const reason = await reasonOfFailedStart(new BrowserUnreachable(obstacle), DATA)
    for (const text of Object.values(reason ?? { en: '' })) expect(text).toContain(policy)
  },
)

test('an I/O error counts as a full disk only where there is no room', async () => {
  // The low byte of an extended SQLite code is the primary one: 4874 = 19 × 256 + 10, and 10 is
  // SQLITE_IOERR.
  const failure = Object.assign(new Error('disk I/O error'), { errcode: 4874 })
  // On Linux /proc reports no free bytes, which is below the 1 MiB that isFull asks for.
  expect((await reasonOfFailedStart(failure, '/proc'))?.en).toContain('The disk is full')
  expect(await reasonOfFailedStart(failure, temporaryFolder())).toBeUndefined()
})
