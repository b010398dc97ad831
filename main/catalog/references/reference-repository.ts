/*
 * Holds the queries that units, brands and categories share, over a table that the subclass passes
 * in. Writes take the caller's transaction, then read the row back through `this.db`, so both have
 * to be on the same connection for the uncommitted row to be visible. Lookups by name end in
 * `findFirst`, and product counts come from the column that refers to the table.
 */
import { and, count, desc, eq, or, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { BrandListQuery, CategoryListQuery, UnitListQuery } from '#contract/catalog.ts'
import {
  countRows,
  type Exact,
  findRow,
  insertRow,
  mustExist,
  nameContains,
  newId,
  type Reader,
  type RecordTable,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { type brands, type categories, products, type units } from '../tables.ts'

/** What a unit, a brand and a category have in common. */
export interface Reference {
  readonly id: string
  readonly name: string
  readonly isActive: boolean
  readonly createdAt: string
  readonly updatedAt: string
}

export type ReferenceListQuery = BrandListQuery | CategoryListQuery | UnitListQuery

export abstract class ReferenceRepository<Row extends Reference, NewRow = Partial<Row>> {
  protected readonly db: Reader
  readonly #table: typeof brands | typeof categories | typeof units
  readonly #productColumn: SQLiteColumn
  readonly #searched: readonly SQLiteColumn[]

  /** Takes the product column that refers to this table, and the columns that a search matches. */
  constructor(
    db: Reader,
    table: typeof brands | typeof categories | typeof units,
    productColumn: SQLiteColumn,
    searched: readonly SQLiteColumn[] = [table.name],
  ) {
    this.db = db
    this.#table = table
    this.#productColumn = productColumn
    this.#searched = searched
  }

  /**
   * The new id is spread last, so it replaces an id in the record.
   */
  create<const Given extends NewRow>(tx: Tx, record: Exact<Given, NewRow>): Row {
    const id = newId()
    insertRow(tx, this.#table as RecordTable, { ...record, id })
    return mustExist(this.findById(id))
  }

  update<const Given extends Partial<Row>>(tx: Tx, id: string, changes: Exact<Given, Row>): Row {
    updateRow(tx, this.#table as RecordTable, id, changes)
    return mustExist(this.findById(id))
  }

  setActive(tx: Tx, id: string, isActive: boolean): Row {
    updateRow(tx, this.#table as RecordTable, id, { isActive })
    return mustExist(this.findById(id))
  }

  findById(id: string): Row | undefined {
    const record = findRow(this.db, this.#table, id)
    return record && this.#asRow(record)
  }

  /** Case-sensitive; the name is trimmed. */
  findByName(name: string): Row | undefined {
    return this.findFirst(eq(this.#table.name, name.trim()))
  }

  list({ search, status }: ReferenceListQuery): (Row & { readonly productCount: number })[] {
    const { isActive, name, seq } = this.#table
    // `all` adds no condition, `active` wants true and other statuses false. An empty search adds
    // none either, and with both undefined the query has no `where`.
    const wanted = and(
      status === 'all' ? undefined : eq(isActive, status === 'active'),
      search ? or(...this.#searched.map(column => nameContains(column, search))) : undefined,
    )
    // Counts are grouped before the join, so a record appears once however many products it has.
    // Products are not filtered, so disabled ones count too.
    const counts = this.db
      .select({ id: this.#productColumn, total: count().as('total') })
      .from(products)
      .groupBy(this.#productColumn)
      .as('counts')
    // The left join keeps records without products; their count is null and becomes 0 below.
    // Active records come first, then names by NOCASE, which folds ASCII letters only, with `seq`
    // settling ties.
    return this.db
      .select({ record: this.#table, productCount: counts.total })
      .from(this.#table)
      .leftJoin(counts, eq(counts.id, this.#table.id))
      .where(wanted)
      .orderBy(desc(isActive), sql`${name} COLLATE NOCASE`, seq)
      .all()
      .map(({ record, productCount }) => ({ ...this.#asRow(record), productCount: productCount ?? 0 }))
  }

  countProducts(id: string): number {
    return countRows(this.db, products, eq(this.#productColumn, id))
  }

  /**
   * Several matches give the one with the lowest `seq`, so the answer doesn't vary.
   */
  protected findFirst(where: SQL): Row | undefined {
    const record = this.db.select().from(this.#table).where(where).orderBy(this.#table.seq).get()
    return record && this.#asRow(record)
  }

  #asRow(record: Reference): Row {
    return record as Row // each subclass names its table and that table's row
  }
}
