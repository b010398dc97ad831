import { count, desc, eq, max, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  SupplierPurchaseHistoryQuery,
  SupplierPurchaseHistoryResult,
} from '#contract/supplier-accounts.ts'
import { countRows, mustExist, prepared, type Reader, rowsOfPage, type Slot } from '#main/runtime/index.ts'
import { purchases } from '../tables.ts'
import { existingSupplier } from './supplier-record.ts'

type Document = Pick<typeof purchases.$inferSelect, 'id' | 'kind' | 'totalCents' | 'amountPaidCents'>

const selectReturned = prepared((db, purchaseId: Slot<string>) =>
  db
    .select({ cents: sql<number>`ifnull(sum(${purchases.totalCents}), 0)` })
    .from(purchases)
    .where(eq(purchases.originalPurchaseId, purchaseId)),
)

/** What is left of a purchase after its payments and returns, which may be below 0; of a return, minus its total. */
export const balanceDueCents = (db: Reader, { id, kind, totalCents, amountPaidCents }: Document): number =>
  kind === 'return'
    ? 0 - totalCents
    : totalCents - amountPaidCents - mustExist(selectReturned.get(db, id)).cents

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
  existingSupplier(db, supplierId)
  const { id, invoiceNumber, kind, totalCents, amountPaidCents, completedAt, seq } = purchases
  const isOfSupplier = eq(purchases.supplierId, supplierId)
  const { limit, offset } = rowsOfPage({ page, pageSize })
  const items = db
    .select({ id, invoiceNumber, kind, totalCents, amountPaidCents, completedAt })
    .from(purchases)
    .where(isOfSupplier)
    .orderBy(desc(completedAt), desc(seq))
    .limit(limit)
    .offset(offset)
    .all()
    .map(document => ({
      id: document.id,
      invoiceNumber: document.invoiceNumber,
      kind: document.kind,
      total: fromCents(document.totalCents),
      amountPaid: fromCents(document.amountPaidCents),
      balanceDue: fromCents(balanceDueCents(db, document)),
      completedAt: document.completedAt,
    }))
  return { items, total: countRows(db, purchases, isOfSupplier), page, pageSize }
}
