import type { SQL } from 'drizzle-orm'
import { ProgrammingError } from '../programming-error.ts'
import { CompiledQuery, type StatementSource } from './compiled-query.ts'
import { type Builders, createBuilders, dialect } from './session.ts'

/** Under this key a reader or a transaction gives `prepared` its statements. */
export const SOURCE = Symbol('statement source')

/** Reads, and nothing else. */
export interface Reader extends Pick<Builders, 'select' | 'selectDistinct'> {
  /** Plain SQL, for what the builder says badly. Nothing checks the row type. */
  all<Row = unknown>(query: SQL): Row[]
  get<Row = unknown>(query: SQL): Row
  readonly [SOURCE]: StatementSource
}

export const compileSql = (query: SQL): CompiledQuery => new CompiledQuery(dialect.sqlToQuery(query))

export const readingOnly =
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
