/*
 * Pins down what callers may rely on from an open database: transactions and savepoints that undo
 * their writes, snapshots with a fixed view, cached reads that notice writes, and stable error
 * codes. Most cases provoke a failure after a successful write, then read the keys of the settings
 * table from outside the transaction to see what was really committed.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { getDiagnostics } from '../diagnostics/index.ts'
import { ProgrammingError } from '../programming-error.ts'
import { type Db, openDatabase } from './database.ts'
import { mustExist } from './queries.ts'
import { findRow, insertRow } from './rows.ts'
import { appMetadata, appSettings } from './tables.ts'
import type { Tx } from './transaction.ts'

const keysOf = (db: Db) => db.select({ key: appSettings.key }).from(appSettings).all()

test('a transaction keeps all of its writes or none', () => {
  const db = openTestDatabase()
  // The insert succeeds before the throw, so an empty table afterwards can only come from the
  // rollback.
  const writeAndFail = () =>
    db.transaction(tx => {
      tx.insert(appSettings).values({ key: 'a', value: '1' }).run()
      throw new Error('no')
    })
  expect(writeAndFail).toThrow('no')
  expect(keysOf(db)).toEqual([])

  db.transaction(tx => tx.insert(appSettings).values({ key: 'b', value: '1' }).run())
  expect(keysOf(db)).toEqual([{ key: 'b' }])
})

test('a snapshot sees no later commit, and is closed with its database', () => {
  const file = join(temporaryFolder(), 'shop.db')
  const db = openDatabase(file)
  // WAL mode lets the second insert commit while the snapshot's read transaction is still open;
  // with a rollback journal that commit would have to wait for the reader.
  db.execute('PRAGMA journal_mode = WAL; CREATE TABLE "Note" ("text"); INSERT INTO "Note" VALUES (1)')
  // Opening it begins a transaction and reads once, which fixes the view at one row before the
  // second insert. When `using` disposes of it at the end, `db.close()` has already closed its
  // connection, and it isn't closed twice.
  using snapshot = db.openSnapshot()
  db.execute('INSERT INTO "Note" VALUES (2)')
  const read = () => snapshot.all(sql`SELECT "text" FROM "Note"`)
  expect(read()).toEqual([{ text: 1 }])

  db.close()
  // the last commits are in the file itself, so it can be copied or replaced
  expect(existsSync(`${file}-wal`)).toBe(false)
  expect(read).toThrow()
})

test('a failed savepoint leaves the rest of its transaction', () => {
  const db = openTestDatabase()
  db.transaction(tx => {
    const write = (key: string) => tx.insert(appSettings).values({ key, value: '1' }).run()
    // The first part keeps 'a'. The second writes 'b', then fails on the duplicate 'a' and takes
    // 'b' back with it, while the transaction around it goes on to 'c'.
    tx.part(() => write('a'))
    expect(() =>
      tx.part(() => {
        write('b')
        write('a')
      }),
    ).toThrow(expect.objectContaining({ code: 'P2002' }))
    write('c')
  })
  expect(keysOf(db)).toEqual([{ key: 'a' }, { key: 'c' }])
})

test('nothing is written after a failure that has ended the transaction', () => {
  const db = openTestDatabase()
  // Leaves room for two more pages, which stands in for a full disk: with pages of 4,096 bytes,
  // the 100,000 characters below would need about 25.
  const { pages } = db.get<{ pages: number }>(sql`SELECT "page_count" AS "pages" FROM pragma_page_count`)
  db.execute(`PRAGMA max_page_count = ${pages + 2}`)
  const write = (tx: Tx, key: string, value: string) => tx.insert(appSettings).values({ key, value }).run()
  const goOnAfterFullDisk = () =>
    db.transaction(tx => {
      write(tx, 'a', '1')
      // SQLite may roll back the whole transaction on this error, not just the statement. The work
      // swallows the failure, and outside a transaction 'c' would be committed by itself if it
      // were let through.
      expect(() => write(tx, 'b', 'x'.repeat(100_000))).toThrow()
      write(tx, 'c', '1')
    })
  expect(goOnAfterFullDisk).toThrow('The transaction has ended')
  expect(keysOf(db)).toEqual([])
})

test('cached reads last until one of their tables is written, by any connection', () => {
  const db = openTestDatabase()
  const { file } = db.get<{ file: string }>(sql`SELECT "file" FROM pragma_database_list`)
  const other = openDatabase(file)
  // Counts real reads. Array elements are evaluated from left to right, so `reads` in the
  // expectations below already includes the calls before it.
  let reads = 0
  const keys = () =>
    db.remember('keys', [appSettings], () => {
      reads++
      return keysOf(db).map(({ key }) => key)
    })
  const write = (writer: Db, key: string) =>
    writer.transaction(tx => {
      tx.insert(appSettings).values({ key, value: '1' }).run()
    })
  expect([keys(), keys(), reads]).toEqual([[], [], 1])
  write(db, 'a')
  expect([keys(), keys(), reads]).toEqual([['a'], ['a'], 2])
  // This write goes through another connection, so the cache can't rely on seeing its own
  // database's writes alone.
  write(other, 'b')
  expect([keys(), reads]).toEqual([['a', 'b'], 3])
  // The cached read doesn't name this table, so the count stays at 3.
  db.transaction(tx => tx.insert(appMetadata).values({ id: 'other', schemaVersion: '1' }).run())
  expect([keys(), reads]).toEqual([['a', 'b'], 3])
  // Raw SQL that starts with WITH looks like a read, yet its DELETE must still drop the cached
  // keys.
  db.transaction(tx =>
    tx.run(sql`WITH "old" AS (SELECT 'a' AS "key") DELETE FROM "AppSetting" WHERE "key" IN "old"`),
  )
  expect([keys(), reads]).toEqual([['b'], 4])
  other.close()
})

test('an async transaction is refused and rolled back', () => {
  const db = openTestDatabase()
  const waiting = async () => {}
  expect(() =>
    // @ts-expect-error the type refuses it as well
    db.transaction(tx => {
      // This has already run when the returned promise gives the work away, so the refusal must
      // also undo it.
      tx.insert(appSettings).values({ key: 'a', value: '1' }).run()
      return waiting()
    }),
  ).toThrow(ProgrammingError)
  expect(keysOf(db)).toEqual([])
})

test.each([
  ['a taken unique value', `INSERT INTO "Parent" VALUES ('kept')`, 'P2002'],
  ['a reference to nothing', `INSERT INTO "Child" VALUES ('none', NULL)`, 'P2003'],
  ['deleting a referenced row', `DELETE FROM "Parent" WHERE "id" = 'kept'`, 'P2003'],
  ['deleting a row behind ON DELETE RESTRICT', `DELETE FROM "Parent" WHERE "id" = 'strict'`, 'P2003'],
  ['a missing value', 'INSERT INTO "Parent" VALUES (NULL)', 'P2010'],
])('%s has its code', (_case, statement, code) => {
  const db = openTestDatabase()
  // One child row covers both deletions: it refers to 'kept' with the default action and to
  // 'strict' with RESTRICT. A NULL reference refers to nothing, so in the failing insert only
  // 'none' breaks the rule.
  db.execute(`
    CREATE TABLE "Parent" ("id" TEXT NOT NULL UNIQUE) STRICT;
    CREATE TABLE "Child" (
      "a" TEXT REFERENCES "Parent" ("id"),
      "b" TEXT REFERENCES "Parent" ("id") ON DELETE RESTRICT
    ) STRICT;
    INSERT INTO "Parent" VALUES ('kept'), ('strict');
    INSERT INTO "Child" VALUES ('kept', 'strict')`)
  expect(() => db.transaction(tx => tx.run(sql.raw(statement)))).toThrow(expect.objectContaining({ code }))
})

/**
 * Begins like a read and returns rows like one, so neither its first word nor its result shows
 * that it inserts a setting.
 */
const writeByReading = sql`WITH "new" AS (SELECT 'a') INSERT INTO "AppSetting" ("id", "key", "value")
  SELECT *, 'a', '1' FROM "new" RETURNING "id"`
const setting = (key: string) => ({ key, value: '1' })

test.each<[string, (db: Db) => unknown]>([
  [
    'a tx that outlives its transaction',
    db =>
      insertRow(
        db.transaction(tx => tx),
        appSettings,
        setting('a'),
      ),
  ],
  [
    'an old tx inside a later transaction',
    db => {
      // The builder keeps the tx it came from. Running it later must fail although the connection
      // is inside a transaction again.
      const query = db.transaction(tx => ({ insert: tx.insert(appSettings).values(setting('a')) }))
      db.transaction(() => query.insert.run())
    },
  ],
  ['a reader that writes', db => db.get(writeByReading)],
  ['a read that writes inside a transaction', db => db.transaction(tx => tx.all(writeByReading))],
  ['a database taken for a tx', db => insertRow(db as unknown as Tx, appSettings, setting('a'))],
  [
    'a transaction inside another',
    db =>
      db.transaction(tx => {
        // Written first, so that the empty table at the end shows the outer transaction was rolled
        // back too.
        insertRow(tx, appSettings, setting('a'))
        db.transaction(() => {})
      }),
  ],
  [
    'a row that must exist and is missing',
    db =>
      db.transaction(tx => {
        insertRow(tx, appSettings, setting('a'))
        mustExist(findRow(tx, appSettings, 'another'))
      }),
  ],
])('%s is a programming error, and writes nothing', (_case, misuse) => {
  const db = openTestDatabase()
  expect(() => misuse(db)).toThrow(ProgrammingError)
  expect(keysOf(db)).toEqual([])
})

test('afterCommit actions run only for committed work, and their failure is only logged', () => {
  const db = openTestDatabase()
  const done: string[] = []
  const queueAndFail = (tx: Tx) => {
    tx.afterCommit(() => done.push('undone'))
    throw new Error('no')
  }
  expect(() => db.transaction(queueAndFail)).toThrow('no')
  db.transaction(tx => {
    // Queued first, so that 'kept' also shows that one failing action doesn't hold back the next.
    tx.afterCommit(() => {
      throw new Error('the printer is off')
    })
    expect(() => tx.part(() => queueAndFail(tx))).toThrow('no')
    // A transaction inside another is refused, so this action can only succeed once the outer one
    // has ended.
    tx.afterCommit(() => db.transaction(() => done.push('kept')))
    expect(done).toEqual([])
  })
  expect(done).toEqual(['kept'])
  expect(getDiagnostics()[0]).toMatchObject({ scope: 'after-commit', message: 'the printer is off' })
})
