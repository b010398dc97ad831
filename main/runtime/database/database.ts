import { DatabaseSync } from 'node:sqlite'
import { getTableName, is, SQL } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { PackedList } from '#contract/channel.ts'
import { attempt } from '../diagnostics/index.ts'
import { ProgrammingError } from '../programming-error.ts'
import { defineColumnFunctions } from './columns.ts'
import { DamageWatch } from './damage-watch.ts'
import { DatabaseCopies } from './database-copies.ts'
import { compile } from './prepared.ts'
import { ReadThread } from './read-thread.ts'
import { compileSql, createReader, type Reader } from './reader.ts'
import { RememberedReads } from './remembered-reads.ts'
import { Statements } from './statements.ts'
import { defineTextFunctions } from './text-functions.ts'
import { type Finished, runTransaction, type Tx } from './transaction.ts'

const LOCK_TIMEOUT_MS = 5000

/** A query of the builder, or an `sql` tag, whose row type is unchecked. */
type Query = SQL | (Parameters<typeof compile>[0] & { all(): unknown[] })
type RowsOfQuery<Read> =
  Read extends SQL<infer Row> ? Row[] : Read extends { all(): infer Rows } ? Rows : never
type RowsOf<Queries> = {
  -readonly [Index in keyof Queries]: Queries[Index] extends Packed<infer Read>
    ? PackedList<RowsOfQuery<Read> extends (infer Row)[] ? Row : never>
    : RowsOfQuery<Queries[Index]>
}

interface Packed<Read> {
  readonly packed: Read
}
/** For `readApart`: rows that are only handed on, which can be 100,000. They stay packed until they are sent. */
export const packed = <const Read extends Query>(query: Read): Packed<Read> => ({ packed: query })

export interface Db extends Reader {
  /** Whether any read since the opening has met damage, on whatever connection and thread. */
  readonly isDamaged: boolean
  /** Caches a read under the key until one of its tables is written. Callers must not change the value. */
  remember<Value>(key: string, tables: readonly SQLiteTable[], read: () => Value): Value
  /** Runs the work in one transaction, rolled back if it throws. The work must be synchronous. */
  transaction<Result>(work: (tx: Tx) => Finished<Result>): Result
  /** Calls the action after each transaction. A failure of it is only logged: the change is already committed. */
  afterEachCommit(action: () => void): void
  /** Runs raw SQL; for pragmas and maintenance, never for requests. */
  execute(statements: string): void
  /** Writes the database, as it is now, to another file while requests go on. The signal stops it. */
  copyTo(file: string, signal?: AbortSignal): Promise<void>
  /** A second, read-only connection, for work that reads much of the file once. It sees what is committed. */
  openBulkReader(): Reader & Disposable
  /** A bulk reader that goes on seeing the database as it is now, whatever is committed meanwhile. */
  openSnapshot(): Reader & Disposable
  /**
   * The rows of each query, read on a thread of their own: the till never waits for them, however much they sum up. They
   * all see the same state of the database.
   */
  readApart<const Queries extends readonly (Query | Packed<Query>)[]>(
    ...queries: Queries
  ): Promise<RowsOf<Queries>>
  /** Fails the reads of that thread and the copies, later ones too, and resolves when they have let go of the file. */
  stopReads(): Promise<void>
  /** Closes the open bulk readers too, whose next read then fails. Nothing can open the file through it again. */
  close(): void
}

export function openDatabase(filePath: string): Db {
  const connection = new DatabaseSync(filePath, { timeout: LOCK_TIMEOUT_MS })
  defineColumnFunctions(connection)
  defineTextFunctions(connection)
  const damage = new DamageWatch(filePath)
  const statements = new Statements(connection, damage.note)
  const remembered = new RememberedReads(statements)
  const readers = new BulkReaders(filePath, damage)
  const readThread = new ReadThread(filePath)
  const copies = new DatabaseCopies(filePath)
  const afterCommits: (() => void)[] = []
  const stopReads = async () => void (await Promise.all([readThread.stop(), copies.stop()]))
  return {
    ...createReader(text => statements.prepare(text)),
    get isDamaged() {
      return damage.hasSeen
    },
    remember: (key, tables, read) =>
      connection.isTransaction ? read() : remembered.get(key, tables.map(getTableName), read),
    transaction(work) {
      const result = runTransaction(connection, statements, remembered, work)
      for (const action of afterCommits) attempt('after-commit', action)
      return result
    },
    afterEachCommit: action => void afterCommits.push(action),
    execute(text) {
      if (connection.isTransaction) throw new ProgrammingError('Inside a transaction, use its tx')
      remembered.forget()
      damage.during(() => connection.exec(text))
    },
    copyTo: (file, signal) => damage.over(copies.write(file, signal)),
    readApart: <Queries extends readonly (Query | Packed<Query>)[]>(...queries: Queries) =>
      damage.over(
        readThread.run(
          queries.map(query => {
            const isPacked = 'packed' in query
            return { compiled: compileAny(isPacked ? query.packed : query), isPacked }
          }),
        ),
      ) as Promise<RowsOf<Queries>>, // each query says what its rows are
    stopReads,
    openBulkReader: () => readers.open(),
    // a transaction's view is fixed by its first read
    openSnapshot: () => readers.open('BEGIN; SELECT 1 FROM sqlite_schema LIMIT 1'),
    close() {
      // only the last connection to close empties the write-ahead log into the file, and a reader can't
      readers.closeAll()
      void stopReads()
      if (connection.isOpen) connection.close()
    },
  }
}

const compileAny = (query: Query) => (is(query, SQL) ? compileSql(query) : compile(query))

/** They keep SQLite's small default cache and map nothing: the till's pages stay cached, and the process small. */
class BulkReaders {
  readonly #filePath: string
  readonly #damage: DamageWatch
  readonly #open = new Set<DatabaseSync>()
  #isClosed = false

  constructor(filePath: string, damage: DamageWatch) {
    this.#filePath = filePath
    this.#damage = damage
  }

  open(firstStatements = ''): Reader & Disposable {
    if (this.#isClosed) throw new Error('The database was closed')
    const connection = new DatabaseSync(this.#filePath, { timeout: LOCK_TIMEOUT_MS, readOnly: true })
    this.#open.add(connection)
    defineTextFunctions(connection)
    this.#damage.during(() => connection.exec(firstStatements))
    const statements = new Statements(connection, this.#damage.note)
    return {
      ...createReader(text => statements.prepare(text)),
      [Symbol.dispose]: () => this.#close(connection),
    }
  }

  closeAll(): void {
    this.#isClosed = true
    for (const connection of this.#open) this.#close(connection)
  }

  #close(connection: DatabaseSync): void {
    if (this.#open.delete(connection)) connection.close()
  }
}
