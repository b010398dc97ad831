import type { StatementResultingChanges } from 'node:sqlite'
import { type Placeholder, type SQL, sql } from 'drizzle-orm'
import type { CompiledQuery, Placeholders } from './compiled-query.ts'
import { compileSql, type Reader, SOURCE } from './reader.ts'
import type { SessionQuery } from './session.ts'

/** A typed placeholder in a prepared query. It fits wherever drizzle takes a value. */
export type Slot<Value> = SQL<Value> & Placeholder

type ValuesOf<Slots> = { [Index in keyof Slots]: Slots[Index] extends SQL<infer Value> ? Value : never }
type RowOf<Query> = Query extends { all(): (infer Row)[] } ? Row : never

interface Prepared<Db, Values extends readonly unknown[], Row> {
  get(db: Db, ...values: Values): Row | undefined
  all(db: Db, ...values: Values): Row[]
  run(db: Db, ...values: Values): StatementResultingChanges
}

interface Built {
  prepare(): unknown
}

// every query that drizzle prepares comes from our session, so it is a `SessionQuery`
export const compile = (query: Built): CompiledQuery => (query.prepare() as SessionQuery).compile()

/**
 * A typed query that is built once, at its first run: building costs more than running.
 *
 *     const byBarcode = prepared((db, code: Slot<string>) => db.select().from(barcodes).where(eq(barcodes.code, code)))
 *     byBarcode.get(db, '6281000000017')
 *
 * A query that writes takes `tx: Tx` as its first parameter.
 */
export function prepared<Slots extends Slot<unknown>[], Query extends Built, Db extends Reader = Reader>(
  build: (db: Db, ...slots: Slots) => Query,
): Prepared<Db, ValuesOf<Slots>, RowOf<Query>> {
  return compiledOnce((db: Db) => compile(build(db, ...slotsFor<Slots>(build.length - 1))))
}

/** The same for plain SQL. Its row type is the one that the tag claims, as in sql<Row>`…`: nothing checks it. */
export function preparedSql<Slots extends Slot<unknown>[], Row>(
  build: (...slots: Slots) => SQL<Row>,
): Prepared<Reader, ValuesOf<Slots>, Row> {
  return compiledOnce(() => compileSql(build(...slotsFor<Slots>(build.length))))
}

// a placeholder is named after its position, so the list of values serves as the record of placeholders
const slotsFor = <Slots>(count: number) =>
  Array.from({ length: count }, (_, index) => sql`${sql.placeholder(`${index}`)}`) as Slots
const named = (values: unknown) => values as Placeholders

function compiledOnce<Db extends Reader, Values extends readonly unknown[], Row>(
  compileWith: (db: Db) => CompiledQuery,
): Prepared<Db, Values, Row> {
  let compiled: CompiledQuery | undefined
  function queryFor(db: Db): CompiledQuery {
    compiled ??= compileWith(db)
    return compiled
  }
  return {
    get: (db, ...values) => queryFor(db).get(db[SOURCE], named(values)) as Row | undefined,
    all: (db, ...values) => queryFor(db).all(db[SOURCE], named(values)) as Row[],
    run: (db, ...values) => queryFor(db).run(db[SOURCE], named(values)),
  }
}
