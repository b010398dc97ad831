import type { SaleKind } from '#contract/sale-record.ts'
import { type Db, keepAnswer, type Tx } from '#main/runtime/index.ts'
import { nextInvoiceNumber } from './invoice-number.ts'

interface NumberedDocument<Checked, Answer> {
  readonly kind: SaleKind
  /** Every rule that can refuse the document. Returns what `write` needs. It runs twice, so it only reads. */
  check(tx: Tx): Checked
  /** Returns the answer to the request. */
  write(tx: Tx, checked: Checked, invoiceNumber: string): Answer
  /** Turns a failure of the document's transaction into the error to throw. */
  describeFailure?(failure: unknown, checked: Checked): unknown
}

/**
 * Takes a number in one transaction and writes the document in the next, so a number is never issued twice and a
 * failed write leaves a gap. Both run the check: the first so that a refusal uses no number, the second so that
 * the document is written from what its own transaction read.
 */
export function writeNumberedDocument<Checked, Answer>(
  db: Db,
  document: NumberedDocument<Checked, Answer>,
): Answer {
  const { checked, invoiceNumber } = db.transaction(tx => ({
    checked: document.check(tx),
    invoiceNumber: nextInvoiceNumber(tx, document.kind),
  }))
  try {
    const { answer } = db.transaction(tx => ({
      answer: keepAnswer(tx, document.write(tx, document.check(tx), invoiceNumber)),
    }))
    return answer
  } catch (failure) {
    throw document.describeFailure?.(failure, checked) ?? failure
  }
}
