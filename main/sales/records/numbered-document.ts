import type { SaleKind } from '#contract/sale-record.ts'
import { attempt, type Db, isDamage, keepAnswer, type Tx } from '#main/runtime/index.ts'
import { nextInvoiceNumber } from './invoice-number.ts'
import type { SaleRecord } from './sale-record.ts'

interface NumberedDocument<Checked> {
  readonly kind: SaleKind
  /** Every rule that can refuse the document. Returns what `write` needs. */
  check(tx: Tx): Checked
  write(tx: Tx, checked: Checked, invoiceNumber: string): SaleRecord
  /** Turns a failure of the document's transaction into the error to throw. */
  describeFailure?(failure: unknown, checked: Checked): unknown
}

/**
 * Writes the document under the next number, in one transaction and so with one flush. A refusal uses no number; a failed
 * write leaves a gap, so that no number is ever issued twice. For a repeated request, the document's id is kept.
 */
export function writeNumberedDocument<Checked>(db: Db, document: NumberedDocument<Checked>): SaleRecord {
  let numbered: { readonly checked: Checked } | undefined
  try {
    return db.transaction(tx => {
      const checked = document.check(tx)
      const invoiceNumber = nextInvoiceNumber(tx, document.kind)
      numbered = { checked }
      const written = document.write(tx, checked, invoiceNumber)
      keepAnswer(tx, written.id)
      return written
    })
  } catch (failure) {
    if (!numbered) throw failure
    // afterwards, because a savepoint would cost every sale a copy of each page that it changes; a damaged shop goes back to
    // a backup, and would take the number for one that was issued
    if (!isDamage(failure))
      attempt('sales.invoice-number', () => db.transaction(tx => void nextInvoiceNumber(tx, document.kind)))
    throw document.describeFailure?.(failure, numbered.checked) ?? failure
  }
}
