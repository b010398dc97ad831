import type { StatementResultingChanges } from 'node:sqlite'
import { fillPlaceholders, type Query, type SQL } from 'drizzle-orm'
import {
  type PreparedQueryConfig,
  type SQLiteExecuteMethod,
  SQLitePreparedQuery,
  SQLiteSession,
  type SQLiteSyncDialect,
} from 'drizzle-orm/sqlite-core'
import { rowMapper, type SelectedField } from './row-mapper.ts'
import type { Statement, Statements } from './statements.ts'

type Config = PreparedQueryConfig & { type: 'sync'; run: StatementResultingChanges }
type Placeholders = Record<string, unknown>

class PreparedQuery extends SQLitePreparedQuery<Config> {
  /** Set by drizzle once the query is there: the joined tables, and whether every row has one of theirs. */
  joinsNotNullableMap: Readonly<Record<string, boolean>> | undefined
  readonly #statement: Statement
  readonly #fields: readonly SelectedField[] | undefined
  #toRecord: ReturnType<typeof rowMapper> | undefined

  constructor(
    statement: Statement,
    query: Query,
    fields: readonly SelectedField[] | undefined,
    method: SQLiteExecuteMethod,
  ) {
    super('sync', method, query)
    this.#statement = statement
    this.#fields = fields
  }

  override run(placeholders?: Placeholders) {
    return this.#statement.run(...this.#values(placeholders))
  }

  override all(placeholders?: Placeholders) {
    const toRecord = this.#mapper()
    return toRecord
      ? this.values(placeholders).map(toRecord)
      : this.#statement.all(...this.#values(placeholders))
  }

  override get(placeholders?: Placeholders) {
    const toRecord = this.#mapper()
    if (!toRecord) return this.#statement.get(...this.#values(placeholders))
    const row = this.#statement.raw().get(...this.#values(placeholders)) as unknown[] | undefined
    return row && toRecord(row)
  }

  override values(placeholders?: Placeholders) {
    return this.#statement.raw().all(...this.#values(placeholders)) as unknown[][]
  }

  #values(placeholders: Placeholders = {}) {
    // the columns have made their values fit for the database
    return fillPlaceholders(this.query.params, placeholders) as Parameters<Statement['run']>
  }

  #mapper() {
    if (this.#fields) this.#toRecord ??= rowMapper(this.#fields, this.joinsNotNullableMap)
    return this.#toRecord
  }
}

/** Drizzle's way to the database: its queries run on our kept statements. */
export class Session extends SQLiteSession<
  'sync',
  StatementResultingChanges,
  Record<string, never>,
  Record<string, never>
> {
  readonly #statements: Statements
  readonly #dialect: SQLiteSyncDialect

  constructor(statements: Statements, dialect: SQLiteSyncDialect) {
    super(dialect)
    this.#statements = statements
    this.#dialect = dialect
  }

  override prepareQuery(
    query: Query,
    fields: readonly SelectedField[] | undefined,
    method: SQLiteExecuteMethod,
  ) {
    return new PreparedQuery(this.#statements.prepare(query.sql), query, fields, method)
  }

  /** Drizzle's own would hide the failure's code behind an error of its own. */
  override run(query: SQL): StatementResultingChanges {
    return this.prepareQuery(this.#dialect.sqlToQuery(query), undefined, 'run').run()
  }

  override transaction(): never {
    throw new Error('Transactions begin at the database')
  }
}
