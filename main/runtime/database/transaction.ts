import { channel } from 'node:diagnostics_channel'
import type { DatabaseSync, StatementResultingChanges } from 'node:sqlite'
import type { SQL } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { recordError } from '../diagnostics/record-error.ts'
import { ProgrammingError } from '../programming-error.ts'
import type { StatementSource } from './compiled-query.ts'
import type { Insert, Update } from './exact.ts'
import { compileSql, createReader, type Reader, SOURCE } from './reader.ts'
import type { RememberedReads } from './remembered-reads.ts'
import { type Builders, createBuilders } from './session.ts'
import type { Statements } from './statements.ts'

/** The diagnostics channel on which each statement that writes is published, for tests that listen. */
export const DATABASE_WRITES = 'kolvenpos:database-write'
const writes = channel(DATABASE_WRITES)

/** Makes the compiler refuse work that returns a promise. */
export type Finished<Result> = Result & (Result extends PromiseLike<unknown> ? never : unknown)

/** Reads and writes inside one transaction, and fails once that has ended. */
export interface Tx extends Reader, Pick<Builders, 'delete'> {
  insert<Table extends SQLiteTable>(table: Table): Insert<Table>
  update<Table extends SQLiteTable>(table: Table): Update<Table>
  run(query: SQL): StatementResultingChanges
  /** A savepoint: if the work throws, its writes are rolled back and the transaction continues. */
  part<Result>(work: () => Finished<Result>): Result
  /**
   * Runs the action after the commit, and never if the transaction or the enclosing savepoint is rolled back. A
   * failure of the action is only logged: the change is already committed.
   */
  afterCommit(action: () => unknown): void
}

export function runTransaction<Result>(
  connection: DatabaseSync,
  statements: Statements,
  remembered: RememberedReads,
  work: (tx: Tx) => Result,
): Result {
  if (connection.isTransaction)
    throw new ProgrammingError('A transaction cannot begin inside another: pass its tx on')
  const actions: (() => unknown)[] = []
  let hasEnded = false

  function assertOpen(): void {
    if (hasEnded) throw new ProgrammingError('This tx belongs to a transaction that has ended')
    // SQLite itself rolls back on a full disk: statements after that would each commit by themselves
    if (!connection.isTransaction) throw new Error('The transaction has ended')
  }
  const source: StatementSource = text => {
    assertOpen()
    const statement = statements.prepare(text)
    remembered.note(statement)
    if (writes.hasSubscribers && statement.writes) writes.publish(text)
    return statement
  }

  function allOrNothing<Value>(keep: string, undo: readonly string[], step: () => Value): Value {
    const earlierActions = actions.length
    try {
      const value = step()
      if (value instanceof Promise)
        throw new ProgrammingError('A transaction cannot wait: its work is one synchronous function')
      source(keep).run()
      return value
    } catch (failure) {
      actions.length = earlierActions
      if (connection.isTransaction) for (const text of undo) statements.prepare(text).run()
      throw failure
    }
  }

  const builders = createBuilders(source)
  const tx: Tx = {
    ...createReader(source),
    [SOURCE]: source,
    insert: table => builders.insert(table),
    update: table => builders.update(table),
    delete: table => builders.delete(table),
    run: query => compileSql(query).run(source),
    part(step) {
      source('SAVEPOINT "part"').run()
      return allOrNothing('RELEASE "part"', ['ROLLBACK TO "part"', 'RELEASE "part"'], step)
    },
    afterCommit(action) {
      assertOpen()
      actions.push(action)
    },
  }

  statements.prepare('BEGIN IMMEDIATE').run()
  try {
    return allOrNothing('COMMIT', ['ROLLBACK'], () => work(tx))
  } finally {
    hasEnded = true
    for (const action of actions) void runAfterCommit(action)
  }
}

async function runAfterCommit(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    recordError('after-commit', failure)
  }
}
