/*
 * Stores a checked credit or debit note as a row of its own in the sales table, linked to the
 * corrected sale by originalSaleId. writeNote drives the steps on the caller's transaction: the
 * row, its lines and payments, then stock, the customer's balance, the audit record and the event.
 * Its amounts are summed from the note's lines, while the balance change comes from the tenders.
 */
import { sumOf } from '#common/sum-of.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SaleType } from '#contract/sale-record.ts'
import { recordChange } from '#main/access/index.ts'
import { insertRow, isoNow, newId, type Reader, type Tx } from '#main/runtime/index.ts'
import { changeCustomerBalance } from '../customers/customer-record.ts'
import { enqueueDocumentEvent } from '../records/document-event.ts'
import { moveStock } from '../records/document-stock.ts'
import { findSale, type SaleRecord } from '../records/sale-record.ts'
import { type NewLine, type NewPayment, writeLines, writePayments } from '../records/write-document.ts'
import { sales } from '../tables.ts'

/** A credit note ("return") or a debit note that has passed its checks. */
export interface Note {
  readonly kind: 'return' | 'debit'
  readonly original: SaleRecord
  readonly actor: AuthenticatedUser
  readonly shiftId: string | null
  readonly saleType: SaleType
  readonly lines: readonly NewLine[]
  /** How its total is refunded or paid. */
  readonly tenders: readonly Omit<NewPayment, 'reference'>[]
  /**
   * Goes into three places: the note's returnReason, for a debit note too, the reference of each
   * payment, and the audit record.
   */
  readonly reason: string
  readonly notes: string | null
}

/** Only a completed sale can be corrected: no ticket, and no other note. */
export function findCorrectableSale(db: Reader, id: string): SaleRecord | undefined {
  // An unknown id and a sale that can't be corrected both give undefined, so callers can't tell
  // them apart.
  const sale = findSale(db, id)
  return sale?.status === 'completed' && sale.kind === 'sale' ? sale : undefined
}

export const totalOf = (lines: readonly NewLine[]): number => sumOf(lines, line => line.lineTotalCents)

/** Writes a note with all that follows from it: stock, the customer's balance, its audit record and its events. */
export function writeNote(tx: Tx, note: Note, invoiceNumber: string): SaleRecord {
  const { kind, original, actor, lines, tenders, reason } = note
  const isReturn = kind === 'return'
  const totalCents = totalOf(lines)
  // The row comes first because the lines, payments, stock movement and event all refer to its id.
  const id = writeNoteRow(tx, note, invoiceNumber)
  writeLines(tx, id, lines)
  writePayments(
    tx,
    id,
    tenders.map(tender => ({ ...tender, reference: reason })),
  )
  // A debit note charges an amount without handing over goods, so it leaves stock alone.
  if (isReturn) moveStock(tx, { type: 'sale_return', referenceId: id, actorUserId: actor.id }, lines)
  // Just the part on account touches the balance: with 500 in cash and 1725 on credit, a return
  // lowers it by 1725 and a debit note raises it by 1725.
  const onAccountCents = sumOf(tenders, ({ method, amountCents }) => (method === 'credit' ? amountCents : 0))
  if (onAccountCents > 0 && original.customerId)
    changeCustomerBalance(tx, original.customerId, isReturn ? -onAccountCents : onAccountCents)
  recordChange(tx, {
    actor,
    action: isReturn ? 'sale.return' : 'sale.debit_note',
    entity: 'Sale',
    entityId: id,
    newValue: { originalSaleId: original.id, totalCents, reason },
  })
  return enqueueDocumentEvent(tx, id)
}

/**
 * Notes get the status 'completed' like a sale, so it is the kind that makes findCorrectableSale
 * turn them away. The amount paid equals the total even where a tender is on credit.
 */
function writeNoteRow(tx: Tx, note: Note, invoiceNumber: string): string {
  const { original, lines } = note
  const id = newId()
  const now = isoNow()
  insertRow(tx, sales, {
    id,
    invoiceNumber,
    status: 'completed',
    kind: note.kind,
    saleType: note.saleType,
    cashierUserId: note.actor.id,
    shiftId: note.shiftId,
    customerId: original.customerId,
    originalSaleId: original.id,
    returnReason: note.reason,
    subtotalCents: sumOf(lines, line => line.unitPriceCents * line.quantity),
    discountCents: sumOf(lines, line => line.discountCents),
    taxCents: sumOf(lines, line => line.taxCents),
    totalCents: totalOf(lines),
    amountPaidCents: totalOf(lines),
    notes: note.notes,
    templateLayout: original.templateLayout,
    invoiceKind: original.invoiceKind,
    completedAt: now,
    createdAt: now,
    updatedAt: now,
  })
  return id
}
