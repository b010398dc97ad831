import { sql } from 'drizzle-orm'
import { findRow, mustExist, prepared, type Reader, type Tx } from '#main/runtime/index.ts'
import { invoiceSequences, ONLY_ROW, purchaseInvoiceSequences } from './tables.ts'

/** A counter of documents with the prefix of their numbers, in one row. */
type SequenceTable = typeof invoiceSequences | typeof purchaseInvoiceSequences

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
    return findRow(this.#db, this.#table, ONLY_ROW) ?? { prefix: this.#firstPrefix, nextNumber: 1 }
  }

  /** Doesn't reset the counter: an issued number must never be reused. */
  setPrefix(tx: Tx, prefix: string): void {
    tx.insert(this.#table)
      .values({ id: ONLY_ROW, prefix })
      .onConflictDoUpdate({ target: this.#table.id, set: { prefix } })
      .run()
  }
}

/** Takes a counter's next number, with the prefix from the settings or one that is fixed. */
export function documentNumbers(table: SequenceTable): (tx: Tx, fixedPrefix?: string) => string {
  const { id, prefix, nextNumber } = table
  const advance = prepared((tx: Tx) =>
    tx
      .insert(table)
      .values({ id: ONLY_ROW, nextNumber: 2 })
      .onConflictDoUpdate({ target: id, set: { nextNumber: sql`${nextNumber} + 1` } })
      .returning({ prefix, nextNumber }),
  )
  return (tx, fixedPrefix) => {
    const counter = mustExist(advance.get(tx))
    return `${fixedPrefix ?? counter.prefix}-${String(counter.nextNumber - 1).padStart(6, '0')}`
  }
}

/**
 * Takes the counters of the shop over into its restored backup. Customers and the tax authority hold the numbers given
 * since, so these are never given again.
 */
export function keepNumbersGoing(current: Reader, restored: Tx): void {
  // the builder would also name columns that the table has got since the backup
  for (const table of [invoiceSequences, purchaseInvoiceSequences])
    for (const { id, prefix, nextNumber } of current.select().from(table).all())
      restored.run(sql`
        INSERT INTO ${table} ("id", "prefix", "nextNumber") VALUES (${id}, ${prefix}, ${nextNumber})
        ON CONFLICT ("id") DO UPDATE SET "nextNumber" = max("nextNumber", "excluded"."nextNumber")`)
}
