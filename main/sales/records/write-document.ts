import type { PricedLine } from '#common/cart-totals.ts'
import { insertRow, newId, type Tx } from '#main/runtime/index.ts'
import { payments, saleLineItems, saleLineModifiers } from '../tables.ts'

export type NewLine = Omit<PricedLine, 'modifierCentsPerUnit'>
export type NewPayment = Pick<typeof payments.$inferSelect, 'method' | 'amountCents' | 'reference'>

/** Writes a document's lines with their modifiers, in the order given. */
export function writeLines(tx: Tx, saleId: string, lines: readonly NewLine[]): void {
  for (const line of lines) {
    const saleLineItemId = newId()
    insertRow(tx, saleLineItems, {
      id: saleLineItemId,
      saleId,
      productId: line.productId,
      productSku: line.productSku,
      productName: line.productName,
      productNameAr: line.productNameAr,
      quantity: line.quantity,
      unitPriceCents: line.unitPriceCents,
      discountCents: line.discountCents,
      taxRateBps: line.taxRateBps,
      taxCategory: line.taxCategory,
      taxExemptionCode: line.taxExemptionCode,
      taxCents: line.taxCents,
      lineTotalCents: line.lineTotalCents,
    })
    for (const { name, nameAr, ...modifier } of line.modifiers) {
      const names = { nameSnapshot: name, nameSnapshotAr: nameAr }
      insertRow(tx, saleLineModifiers, { ...modifier, ...names, saleLineItemId })
    }
  }
}

export function writePayments(tx: Tx, saleId: string, tenders: readonly NewPayment[]): void {
  for (const tender of tenders) insertRow(tx, payments, { ...tender, saleId })
}
