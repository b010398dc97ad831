/*
 * Reads a supplier's purchases and returns in two ways: as a count with the latest completion
 * time, and as a page of documents. For a page, the rows are selected first, settled together in
 * one call, and joined to their settlements by document id. Amounts stay in cents until the answer
 * is built.
 */
import { count, desc, eq, max } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  SupplierPurchaseHistoryQuery,
  SupplierPurchaseHistoryResult,
} from '#contract/supplier-accounts.ts'
import { countRows, mustExist, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { purchases } from '../tables.ts'
import { settlementsOf } from './settlement.ts'
import { existingSupplier } from './supplier-record.ts'

/** Returns count like purchases. */
export const purchaseActivity = (db: Reader, supplierId: string) =>
  mustExist(
    db
      .select({ purchaseCount: count(), lastPurchaseAt: max(purchases.completedAt) })
      .from(purchases)
      .where(eq(purchases.supplierId, supplierId))
      .get(),
  )

/** A page of the supplier's purchases and returns, newest first. */
export function purchaseHistory(
  db: Reader,
  { supplierId, page, pageSize }: SupplierPurchaseHistoryQuery,
): SupplierPurchaseHistoryResult {
  // Without this check an unknown id would give an empty page instead of a not-found error.
  existingSupplier(db, supplierId)
  const { id, invoiceNumber, kind, totalCents, amountPaidCents, completedAt, seq } = purchases
  const isOfSupplier = eq(purchases.supplierId, supplierId)
  const { limit, offset } = rowsOfPage({ page, pageSize })
  const documents = db
    .select({
      ...{ id, seq, kind, invoiceNumber, totalCents, amountPaidCents, completedAt },
      supplierId: purchases.supplierId,
    })
    .from(purchases)
    .where(isOfSupplier)
    .orderBy(desc(completedAt), desc(seq))
    .limit(limit)
    .offset(offset)
    .all()
  const settlements = settlementsOf(db, documents)
  const items = documents.map(document => {
    // Paid and due amounts come from the settlement, not straight from the row's amountPaidCents.
    const { paidCents, dueCents } = mustExist(settlements.get(document.id))
    return {
      id: document.id,
      invoiceNumber: document.invoiceNumber,
      kind: document.kind,
      total: fromCents(document.totalCents),
      amountPaid: fromCents(paidCents),
      balanceDue: fromCents(dueCents),
      completedAt: document.completedAt,
    }
  })
  // The total uses the page's filter without its limit, so a page past the end has no items but
  // still the full count.
  return { items, total: countRows(db, purchases, isOfSupplier), page, pageSize }
}
