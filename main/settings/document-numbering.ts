import { sql } from 'drizzle-orm'
import {
  ForeignRows,
  findRow,
  mustExist,
  prepared,
  preparedSql,
  type Reader,
  type Tx,
} from '#main/runtime/index.ts'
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

/** As it stands on the paper: "INV-000530". */
const documentNumber = (prefix: string, number: number): string =>
  `${prefix}-${String(number).padStart(6, '0')}`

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
    return documentNumber(fixedPrefix ?? counter.prefix, counter.nextNumber - 1)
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

/** More than any shop enters between two backups. */
const LOST_PURCHASES = 1000

/**
 * For a shop that lost its counters: sales go on above the last number that was printed. Nobody reads a purchase's number
 * off a paper, so those leave a gap, unless a file knows the last one.
 */
export function goOnAbove(restored: Tx, lastInvoice: number, lastPurchase?: number): void {
  const purchases = lastPurchase ?? givenNumbers(restored).lastPurchase + LOST_PURCHASES
  raise(restored, invoiceSequences, lastInvoice + 1)
  raise(restored, purchaseInvoiceSequences, purchases + 1)
}

const raise = (tx: Tx, table: SequenceTable, nextNumber: number): unknown =>
  tx.run(sql`
    INSERT INTO ${table} ("id", "nextNumber") VALUES (${ONLY_ROW}, ${nextNumber})
    ON CONFLICT ("id") DO UPDATE SET "nextNumber" = max("nextNumber", "excluded"."nextNumber")`)

/** How far a shop has numbered its documents. */
export interface GivenNumbers {
  readonly lastInvoice: { readonly number: number; readonly text: string }
  readonly lastPurchase: number
}

// each sale reads them; plain SQL, because files of earlier versions are read too
const selectInvoices = preparedSql(
  () => sql<Numbering>`SELECT "prefix", "nextNumber" FROM ${invoiceSequences}`,
)
const selectPurchases = preparedSql(
  () => sql<Numbering>`SELECT "prefix", "nextNumber" FROM ${purchaseInvoiceSequences}`,
)

export function givenNumbers(db: Reader): GivenNumbers {
  const [invoices, purchases] = [selectInvoices.get(db), selectPurchases.get(db)]
  const number = lastNumberOf(invoices)
  return {
    lastInvoice: { number, text: documentNumber(invoices?.prefix ?? 'INV', number) },
    lastPurchase: lastNumberOf(purchases),
  }
}

function lastNumberOf(counter: Numbering | undefined): number {
  if (!counter) return 0
  if (!Number.isSafeInteger(counter.nextNumber)) throw new ForeignRows('A counter of documents is no number')
  return counter.nextNumber - 1
}
