import type { SaleKind } from '#contract/sale-record.ts'
import { type Db, keepAnswer, type Tx } from '#main/runtime/index.ts'
import { nextInvoiceNumber } from './invoice-number.ts'
import type { SaleRecord } from './sale-record.ts'

interface NumberedDocument<Checked> {
  readonly kind: SaleKind
  /** Every rule that can refuse the document. Returns what `write` needs. It runs twice, so it only reads. */
  check(tx: Tx): Checked
  write(tx: Tx, checked: Checked, invoiceNumber: string): SaleRecord
  /** Turns a failure of the document's transaction into the error to throw. */
  describeFailure?(failure: unknown, checked: Checked): unknown
}

/**
 * Takes a number in one transaction and writes the document in the next, so a number is never issued twice and a
 * failed write leaves a gap. Both run the check: the first so that a refusal uses no number, the second so that
 * the document is written from what its own transaction read. For a repeated request, its id is kept.
 *
 * Both reach the disk with one flush: nobody has seen the number before the document is there.
 */
export function writeNumberedDocument<Checked>(db: Db, document: NumberedDocument<Checked>): SaleRecord {
  const { checked, invoiceNumber } = db.transaction(
    tx => ({ checked: document.check(tx), invoiceNumber: nextInvoiceNumber(tx, document.kind) }),
    { isFlushedWithNext: true },
  )
  try {
    return db.transaction(tx => {
      const written = document.write(tx, document.check(tx), invoiceNumber)
      keepAnswer(tx, written.id)
      return written
    })
  } catch (failure) {
    throw document.describeFailure?.(failure, checked) ?? failure
  }
}
