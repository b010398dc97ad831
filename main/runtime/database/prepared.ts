import type { StatementResultingChanges } from 'node:sqlite'
import { type Placeholder, type SQL, sql } from 'drizzle-orm'
import type { CompiledQuery, Placeholders } from './compiled-query.ts'
import { type Reader, SOURCE } from './reader.ts'
import type { SessionQuery } from './session.ts'

/** A typed placeholder in a prepared query. It fits wherever drizzle takes a value. */
export type Slot<Value> = SQL<Value> & Placeholder

type ValuesOf<Slots> = { [Index in keyof Slots]: Slots[Index] extends SQL<infer Value> ? Value : never }
type RowOf<Query> = Query extends { all(): (infer Row)[] } ? Row : never

export interface Prepared<Db, Values extends readonly unknown[], Row> {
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
  let compiled: CompiledQuery | undefined
  function queryFor(db: Db): CompiledQuery {
    if (compiled) return compiled
    const slots = Array.from({ length: build.length - 1 }, (_, index) => sql`${sql.placeholder(`${index}`)}`)
    compiled = compile(build(db, ...(slots as Slots)))
    return compiled
  }
  // the placeholders are named after their positions, and the rows are those that the builder has typed
  const named = (values: unknown) => values as Placeholders
  return {
    get: (db, ...values) => queryFor(db).get(db[SOURCE], named(values)) as RowOf<Query> | undefined,
    all: (db, ...values) => queryFor(db).all(db[SOURCE], named(values)) as RowOf<Query>[],
    run: (db, ...values) => queryFor(db).run(db[SOURCE], named(values)),
  }
}
