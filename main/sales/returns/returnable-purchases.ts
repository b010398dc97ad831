import { and, desc, eq, or, type SQL } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { ReturnablePurchaseSummary, ReturnSearchQuery } from '#contract/returns.ts'
import { purchases, suppliers } from '#main/procurement/tables.ts'
import { contains, type Reader } from '#main/runtime/index.ts'
import { refersTo } from '../invoices/invoice-filter.ts'

export const supplierNameContains = (db: Reader, search: string): SQL | undefined =>
  refersTo(db, purchases.supplierId, suppliers, contains(suppliers.name, search))

/** The newest purchases whose number or supplier's name contains the search, even those returned in full. */
export function searchReturnablePurchases(
  db: Reader,
  { search, limit }: ReturnSearchQuery,
): ReturnablePurchaseSummary[] {
  const { id, invoiceNumber, totalCents, completedAt } = purchases
  const isFound = search ? or(contains(invoiceNumber, search), supplierNameContains(db, search)) : undefined
  return db
    .select({
      id,
      invoiceNumber,
      totalCents,
      completedAt,
      supplier: { id: suppliers.id, name: suppliers.name },
    })
    .from(purchases)
    .crossJoin(suppliers) // keeps the purchases, in their index's order, as the outer loop
    .where(
      and(
        eq(purchases.status, 'completed'),
        eq(purchases.kind, 'purchase'),
        isFound,
        eq(suppliers.id, purchases.supplierId),
      ),
    )
    .orderBy(desc(purchases.createdAt), desc(purchases.seq))
    .limit(limit)
    .all()
    .map(({ totalCents, ...purchase }) => ({ ...purchase, total: fromCents(totalCents) }))
}
