import type { SQLInputValue, StatementResultingChanges } from 'node:sqlite'
import { is, Param, Placeholder, type Query } from 'drizzle-orm'
import { rowMapper, type SelectedField } from './row-mapper.ts'
import { type Statement, toBound } from './statements.ts'

/** Returns the prepared statement for an SQL text; throws if the caller may not run it, or no longer may. */
export type StatementSource = (text: string) => Statement

/** The values of a query's placeholders, by their names. */
export type Placeholders = Readonly<Record<string, unknown>>

/** What another thread needs to run a query. */
export interface PlainQuery {
  readonly text: string
  readonly values: readonly SQLInputValue[]
  readonly asLists: boolean
}

/** A query that drizzle has turned into SQL. It belongs to no connection, so it can be kept and run on any. */
export class CompiledQuery {
  readonly #text: string
  readonly #parameters: readonly ((placeholders: Placeholders) => unknown)[]
  readonly #toRecord: ReturnType<typeof rowMapper> | undefined

  constructor(query: Query, fields?: readonly SelectedField[], joined?: Readonly<Record<string, boolean>>) {
    this.#text = query.sql
    this.#parameters = query.params.map(readerOf)
    this.#toRecord = fields && rowMapper(fields, joined)
  }

  run(source: StatementSource, placeholders: Placeholders = {}): StatementResultingChanges {
    return source(this.#text).run(this.#values(placeholders))
  }

  all(source: StatementSource, placeholders: Placeholders = {}): unknown[] {
    if (this.#toRecord) return this.lists(source, placeholders).map(this.#toRecord)
    return source(this.#text).all(this.#values(placeholders), 'record')
  }

  get(source: StatementSource, placeholders: Placeholders = {}): unknown {
    const row = source(this.#text).get(this.#values(placeholders), this.#toRecord ? 'list' : 'record')
    return row && this.#toRecord ? this.#toRecord(row as unknown[]) : row
  }

  lists(source: StatementSource, placeholders: Placeholders = {}): unknown[][] {
    return source(this.#text).all(this.#values(placeholders), 'list') as unknown[][]
  }

  toPlain(): PlainQuery {
    return { text: this.#text, values: this.#values({}).map(toBound), asLists: this.#toRecord !== undefined }
  }

  /** The records in the rows that a `PlainQuery` gave. */
  recordsOf(rows: readonly unknown[]): readonly unknown[] {
    return this.#toRecord ? (rows as unknown[][]).map(this.#toRecord) : rows
  }

  #values(placeholders: Placeholders): unknown[] {
    return this.#parameters.map(read => read(placeholders))
  }
}

function readerOf(parameter: unknown): (placeholders: Placeholders) => unknown {
  if (is(parameter, Placeholder)) return placeholders => placeholders[parameter.name]
  if (!is(parameter, Param) || !is(parameter.value, Placeholder)) return () => parameter
  const { name } = parameter.value
  return ({ [name]: value }) => (value == null ? value : parameter.encoder.mapToDriverValue(value))
}
