import type { purchaseInvoiceSequences } from '#main/procurement/tables.ts'
import { findRow, type Reader, type Tx } from '#main/runtime/index.ts'
import type { invoiceSequences } from '#main/sales/tables.ts'
import { ONLY_ROW } from './tables.ts'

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
