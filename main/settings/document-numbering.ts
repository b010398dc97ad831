import { sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Reader, Tx } from '#main/runtime/index.ts'
import { ONLY_ROW } from './tables.ts'

/** A counter of documents with the prefix of their numbers, in one row. */
export type SequenceTable = SQLiteTable & {
  readonly id: SQLiteColumn
  readonly prefix: SQLiteColumn
  readonly nextNumber: SQLiteColumn
}

interface Numbering {
  readonly prefix: string
  readonly nextNumber: number
}

/** How the documents of one kind are numbered. */
export class DocumentNumbering {
  readonly #db: Reader
  readonly #table: SequenceTable
  readonly #firstPrefix: string

  constructor(db: Reader, table: SequenceTable, firstPrefix: string) {
    this.#db = db
    this.#table = table
    this.#firstPrefix = firstPrefix
  }

  get(): Numbering {
    const stored = this.#db.get<Numbering | undefined>(
      sql`SELECT "prefix", "nextNumber" FROM ${this.#table} WHERE "id" = ${ONLY_ROW}`,
    )
    return stored ?? { prefix: this.#firstPrefix, nextNumber: 1 }
  }

  /** The counter goes on: a number that was issued never comes again. */
  setPrefix(tx: Tx, prefix: string): void {
    tx.run(sql`
      INSERT INTO ${this.#table} ("id", "prefix", "nextNumber") VALUES (${ONLY_ROW}, ${prefix}, 1)
      ON CONFLICT ("id") DO UPDATE SET "prefix" = "excluded"."prefix"`)
  }
}
