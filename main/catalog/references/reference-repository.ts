import { eq, or, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { BrandListQuery, CategoryListQuery, UnitListQuery } from '#contract/catalog.ts'
import { contains, type Reader, type Tx, where } from '#main/runtime/index.ts'
import type { brands, categories, units } from '../tables.ts'

/** What a unit, a brand and a category have in common. */
export interface Reference {
  readonly id: string
  readonly name: string
  readonly isActive: boolean
  readonly createdAt: string
  readonly updatedAt: string
}

export type ReferenceListQuery = BrandListQuery | CategoryListQuery | UnitListQuery

export abstract class ReferenceRepository<Row extends Reference> {
  protected readonly db: Reader
  readonly #table: typeof brands | typeof categories | typeof units
  readonly #productColumn: SQLiteColumn
  readonly #searched: readonly SQLiteColumn[]

  /** Takes the column by which a product names its record, and those that a search looks into. */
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

  abstract update(tx: Tx, id: string, changes: Partial<Reference>): Row

  findById(id: string): Row | undefined {
    return this.findFirst(sql`"id" = ${id}`)
  }

  /** Letter case counts, blanks around the name don't. */
  findByName(name: string): Row | undefined {
    return this.findFirst(sql`"name" = ${name.trim()}`)
  }

  list({ search, status }: ReferenceListQuery): (Row & { readonly productCount: number })[] {
    const { isActive, name, seq } = this.#table
    const wanted = where(
      status === 'all' ? undefined : eq(isActive, status === 'active'),
      search ? or(...this.#searched.map(column => contains(column, search))) : undefined,
    )
    return this.db
      .all<Row & { productCount: number }>(sql`
        SELECT ${this.#table}.*, ifnull("productCount", 0) AS "productCount"
        FROM ${this.#table} LEFT JOIN (
          SELECT ${this.#productColumn} AS "id", count(*) AS "productCount" FROM "Product" GROUP BY 1
        ) USING ("id")
        ${wanted}
        ORDER BY ${isActive} DESC, ${name} COLLATE NOCASE, ${seq}`)
      .map(withFlag)
  }

  countProducts(id: string): number {
    return this.db.get<{ total: number }>(
      sql`SELECT count(*) AS "total" FROM "Product" WHERE ${this.#productColumn} = ${id}`,
    ).total
  }

  // plain SQL: every product that is saved or imported comes through here
  protected findFirst(where: SQL): Row | undefined {
    const row = this.db.get<Row | undefined>(
      sql`SELECT * FROM ${this.#table} WHERE ${where} ORDER BY "seq" LIMIT 1`,
    )
    return row && withFlag(row)
  }
}

/** Plain SQL gives 0 or 1. */
const withFlag = <Row extends Reference>(row: Row): Row => ({ ...row, isActive: Boolean(row.isActive) })
