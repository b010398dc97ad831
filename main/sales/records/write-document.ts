/*
 * Inserts the rows that hang on a document: its lines, the modifiers of each line, and its
 * payments. It works in the caller's transaction and computes no amounts.
 */
import type { PricedLine } from '#common/cart-totals.ts'
import { insertRow, newId, type Tx } from '#main/runtime/index.ts'
import { payments, saleLineItems, saleLineModifiers } from '../tables.ts'

/**
 * `modifierCentsPerUnit` may be missing because it is dropped before the insert.
 */
export type NewLine = Omit<PricedLine, 'modifierCentsPerUnit'> &
  Partial<Pick<PricedLine, 'modifierCentsPerUnit'>>
export type NewPayment = Pick<typeof payments.$inferSelect, 'method' | 'amountCents' | 'reference'>

/** Writes a document's lines with their modifiers, in the order given. */
export function writeLines(tx: Tx, saleId: string, lines: readonly NewLine[]): void {
  for (const { modifiers, modifierCentsPerUnit, ...line } of lines) {
    // The id is made here, not left to the insert, because the modifiers below refer to it.
    const saleLineItemId = newId()
    insertRow(tx, saleLineItems, { ...line, id: saleLineItemId, saleId })
    for (const { name, nameAr, ...modifier } of modifiers) {
      const names = { nameSnapshot: name, nameSnapshotAr: nameAr }
      insertRow(tx, saleLineModifiers, { ...modifier, ...names, saleLineItemId })
    }
  }
}

/**
 * The order given counts: payments are read back by `seq`.
 */
export function writePayments(tx: Tx, saleId: string, tenders: readonly NewPayment[]): void {
  for (const tender of tenders) insertRow(tx, payments, { ...tender, saleId })
}
