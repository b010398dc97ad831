import { DatabaseSync, type StatementResultingChanges } from 'node:sqlite'
import type { SQL } from 'drizzle-orm'
import { BaseSQLiteDatabase, SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import { writeDatabaseCopy } from './database-copy.ts'
import { RememberedReads } from './remembered-reads.ts'
import { Session } from './session.ts'
import { Statements } from './statements.ts'

type Queries = BaseSQLiteDatabase<'sync', StatementResultingChanges>

/** Reads, and nothing else. */
export type Reader = Pick<Queries, 'select' | 'selectDistinct' | 'all' | 'get'>

type Finished<Result> = Result extends PromiseLike<unknown> ? never : unknown

declare const insideTransaction: unique symbol
/** Reads and writes inside one transaction; only `transaction` hands it out. */
export type Tx = Reader &
  Pick<Queries, 'insert' | 'update' | 'delete'> & {
    run(query: SQL): StatementResultingChanges
    /** Runs a part that can fail by itself: its writes are undone, and the rest of the transaction stands. */
    part<Result>(work: () => Result & Finished<Result>): Result
    readonly [insideTransaction]: true
  }

export interface Db extends Reader {
  /** What a read gave, remembered under the key until anything is written. Nobody may change it. */
  remember<Value>(key: string, read: () => Value): Value
  /** Runs the work as one whole: all of it is kept, or nothing. It can't wait for anything. */
  transaction<Result>(work: (tx: Tx) => Result & Finished<Result>): Result
  /** Runs statements as they stand; for the upkeep of the file, never for requests. */
  execute(statements: string): void
  /** Writes the database as it is now to another file. */
  copyTo(file: string): void
  close(): void
}

export function openDatabase(filePath: string): Db {
  const connection = new DatabaseSync(filePath, { timeout: 5000 })
  let isWithinTransaction = false
  const statements = new Statements(connection, () => {
    // a full disk, for one, undoes everything at once: what came after it would stay
    if (isWithinTransaction && !connection.isTransaction) throw new Error('The transaction has ended')
  })
  const dialect = new SQLiteSyncDialect()
  // drizzle asks for both kinds of dialect at once, and takes the one that fits
  const queries: Queries = new BaseSQLiteDatabase(
    'sync',
    dialect as never,
    new Session(statements, dialect),
    undefined,
  )

  const remembered = new RememberedReads(statements)
  const run = (statement: string) => statements.prepare(statement).run()
  /** What the work wrote is kept, or undone when it fails. */
  function whole<Result>(keep: string, undo: readonly string[], work: () => Result): Result {
    try {
      const result = work()
      if (result instanceof Promise)
        throw new TypeError('A transaction cannot wait: its work is one synchronous function')
      run(keep)
      return result
    } catch (failure) {
      if (connection.isTransaction) undo.forEach(run)
      throw failure
    }
  }
  // reader, transaction and database are one object: their types say what each of them may do
  const tx = Object.assign(queries, {
    part<Result>(work: () => Result): Result {
      run('SAVEPOINT "part"')
      return whole('RELEASE "part"', ['ROLLBACK TO "part"', 'RELEASE "part"'], work)
    },
  }) as unknown as Tx

  return Object.assign(queries as Reader, {
    remember: <Value>(key: string, read: () => Value): Value =>
      connection.isTransaction ? read() : remembered.get(key, read),
    transaction<Result>(work: (tx: Tx) => Result & Finished<Result>): Result {
      run('BEGIN IMMEDIATE')
      remembered.forget()
      isWithinTransaction = true
      try {
        return whole('COMMIT', ['ROLLBACK'], () => work(tx))
      } finally {
        isWithinTransaction = false
      }
    },
    execute(text: string): void {
      remembered.forget()
      connection.exec(text)
    },
    copyTo: (file: string) => writeDatabaseCopy(connection, file),
    close: () => connection.close(),
  })
}
