import type { SQL } from 'drizzle-orm'
import { ProgrammingError } from '../programming-error.ts'
import { CompiledQuery, type StatementSource } from './compiled-query.ts'
import { dialect } from './dialect.ts'
import { type Builders, createBuilders } from './session.ts'

/** The key under which a `Reader` or `Tx` exposes its statements to `prepared`. */
export const SOURCE = Symbol('statement source')

/** Reads, and nothing else. */
export interface Reader extends Pick<Builders, 'select' | 'selectDistinct'> {
  /** Plain SQL, for queries that are awkward in the builder. The row type is unchecked. */
  all<Row = unknown>(query: SQL): Row[]
  get<Row = unknown>(query: SQL): Row
  readonly [SOURCE]: StatementSource
}

export const compileSql = (query: SQL): CompiledQuery => new CompiledQuery(dialect.sqlToQuery(query))

const readingOnly =
  (source: StatementSource): StatementSource =>
  text => {
    const statement = source(text)
    if (statement.writes) throw new ProgrammingError('A read cannot write: use the transaction')
    return statement
  }

export function createReader(source: StatementSource): Reader {
  const reading = readingOnly(source)
  const builders = createBuilders(reading)
  return {
    select: builders.select.bind(builders),
    selectDistinct: builders.selectDistinct.bind(builders),
    all: <Row>(query: SQL) => compileSql(query).all(reading) as Row[],
    get: <Row>(query: SQL) => compileSql(query).get(reading) as Row,
    [SOURCE]: reading,
  }
}
