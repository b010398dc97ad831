/*
 * Connects drizzle's query builders to the program's own statements. A builder hands its finished
 * SQL to the session, which wraps it in a `SessionQuery`; running that compiles it and executes it
 * on the statement source that the builders were created with. The source thus decides what the
 * queries may do, as when a reader passes one that refuses writes.
 */
import type { StatementResultingChanges } from 'node:sqlite'
import type { Query } from 'drizzle-orm'
import {
  BaseSQLiteDatabase,
  type PreparedQueryConfig,
  type SQLiteExecuteMethod,
  SQLitePreparedQuery,
  SQLiteSession,
} from 'drizzle-orm/sqlite-core'
import { ProgrammingError } from '../programming-error.ts'
import { CompiledQuery, type Placeholders, type StatementSource } from './compiled-query.ts'
import { dialect } from './dialect.ts'
import type { SelectedField } from './row-mapper.ts'

export type Builders = BaseSQLiteDatabase<'sync', StatementResultingChanges>
type Config = PreparedQueryConfig & { type: 'sync'; run: StatementResultingChanges }
type NoSchema = Record<string, never>

/** Drizzle's query builders, running on the statements of the source. */
export const createBuilders = (source: StatementSource): Builders =>
  // drizzle's type asks for both kinds of dialect at once
  new BaseSQLiteDatabase('sync', dialect as never, new Session(source), undefined)

/**
 * One built query. The methods that run it differ just in the form of the result: changes, all
 * records, one record, or lists of values.
 */
export class SessionQuery extends SQLitePreparedQuery<Config> {
  /** Set by drizzle after the constructor. For each joined table: true if every row has a match in it. */
  joinsNotNullableMap: Readonly<Record<string, boolean>> | undefined
  readonly #source: StatementSource
  /**
   * The selected fields in the order of the result's columns, or undefined if drizzle names none.
   */
  readonly #fields: readonly SelectedField[] | undefined

  constructor(
    source: StatementSource,
    query: Query,
    fields: readonly SelectedField[] | undefined,
    method: SQLiteExecuteMethod,
  ) {
    super('sync', method, query)
    this.#source = source
    this.#fields = fields
  }

  /**
   * Compiles when called and not in the constructor, because `joinsNotNullableMap` is still
   * missing there, and without it an unmatched join could not become null as a whole. The result
   * is not kept: running the same object twice compiles it twice.
   */
  compile(): CompiledQuery {
    return new CompiledQuery(this.query, this.#fields, this.joinsNotNullableMap)
  }

  override run(placeholders?: Placeholders) {
    return this.compile().run(this.#source, placeholders)
  }

  override all(placeholders?: Placeholders) {
    return this.compile().all(this.#source, placeholders)
  }

  override get(placeholders?: Placeholders) {
    return this.compile().get(this.#source, placeholders)
  }

  override values(placeholders?: Placeholders) {
    return this.compile().lists(this.#source, placeholders)
  }
}

class Session extends SQLiteSession<'sync', StatementResultingChanges, NoSchema, NoSchema> {
  readonly #source: StatementSource

  constructor(source: StatementSource) {
    super(dialect)
    this.#source = source
  }

  override prepareQuery(
    query: Query,
    fields: readonly SelectedField[] | undefined,
    method: SQLiteExecuteMethod,
  ) {
    return new SessionQuery(this.#source, query, fields, method)
  }

  /**
   * Drizzle's builders offer `transaction` too; here it throws at once, before any statement runs.
   */
  override transaction(): never {
    throw new ProgrammingError('Transactions begin at the database')
  }
}
