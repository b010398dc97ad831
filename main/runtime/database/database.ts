import { DatabaseSync, type StatementResultingChanges } from 'node:sqlite'
import type { SQL } from 'drizzle-orm'
import { BaseSQLiteDatabase, SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import { writeDatabaseCopy } from './database-copy.ts'
import { Session } from './session.ts'
import { Statements } from './statements.ts'

type Queries = BaseSQLiteDatabase<'sync', StatementResultingChanges>

/** Reads, and nothing else. */
export type Reader = Pick<Queries, 'select' | 'selectDistinct' | 'all' | 'get'>

declare const insideTransaction: unique symbol
/** Reads and writes inside one transaction; only `transaction` hands it out. */
export type Tx = Reader &
  Pick<Queries, 'insert' | 'update' | 'delete'> & {
    run(query: SQL): StatementResultingChanges
    readonly [insideTransaction]: true
  }

type Finished<Result> = Result extends PromiseLike<unknown> ? never : unknown

export interface Db extends Reader {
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
  const statements = new Statements(connection)
  const dialect = new SQLiteSyncDialect()
  // drizzle asks for both kinds of dialect at once, and takes the one that fits
  const queries: Queries = new BaseSQLiteDatabase(
    'sync',
    dialect as never,
    new Session(statements, dialect),
    undefined,
  )

  return Object.assign(queries as Reader, {
    transaction<Result>(work: (tx: Tx) => Result & Finished<Result>): Result {
      statements.prepare('BEGIN IMMEDIATE').run()
      try {
        const result = work(queries as unknown as Tx)
        if (result instanceof Promise)
          throw new TypeError('A transaction cannot wait: its work is one synchronous function')
        statements.prepare('COMMIT').run()
        return result
      } catch (failure) {
        if (connection.isTransaction) statements.prepare('ROLLBACK').run()
        throw failure
      }
    },
    execute: (text: string) => connection.exec(text),
    copyTo: (file: string) => writeDatabaseCopy(connection, file),
    close: () => connection.close(),
  })
}
