/*
 * Finds purchases to pick from when goods go back to a supplier. One statement selects the newest
 * matching `seq` values, then each purchase is read with its supplier, so the details are fetched
 * for no more rows than the limit allows.
 */
import { eq, or, type SQL, sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { ReturnablePurchaseSummary, ReturnSearchQuery } from '#contract/returns.ts'
import { purchases, suppliers } from '#main/procurement/tables.ts'
import { contains, nameContains, prepared, type Reader, type Slot, where } from '#main/runtime/index.ts'
import { refersTo } from '../invoices/invoice-filter.ts'

/**
 * Shared with the history of returns, so that both searches match suppliers alike.
 */
export const supplierNameContains = (db: Reader, search: string): SQL | undefined =>
  refersTo(db, purchases.supplierId, suppliers, nameContains(suppliers.name, search))

/**
 * The inner join gives one row for a purchase, as it has one supplier.
 */
const selectPurchase = prepared((db, seq: Slot<number>) => {
  const { id, invoiceNumber, totalCents, completedAt } = purchases
  return db
    .select({
      id,
      invoiceNumber,
      totalCents,
      completedAt,
      supplier: { id: suppliers.id, name: suppliers.name },
    })
    .from(purchases)
    .innerJoin(suppliers, eq(suppliers.id, purchases.supplierId))
    .where(eq(purchases.seq, seq))
})

/** The newest purchases whose number or supplier's name contains the search, even those returned in full. */
export function searchReturnablePurchases(
  db: Reader,
  { search, limit }: ReturnSearchQuery,
): ReturnablePurchaseSummary[] {
  // An empty search sets no condition and yields the newest purchases. The kind is checked either
  // way, which keeps returns themselves out of the results.
  const isFound = search
    ? or(contains(purchases.invoiceNumber, search), supplierNameContains(db, search))
    : undefined
  // a search may look at every purchase, so it stays within one covering index
  return db
    .all<{ seq: number }>(sql`
      SELECT "seq" FROM "Purchase" INDEXED BY "Purchase_list_idx" ${where(eq(purchases.kind, 'purchase'), isFound)}
      ORDER BY "createdAt" DESC, "seq" DESC LIMIT ${limit}`)
    .flatMap(({ seq }) => selectPurchase.all(db, seq))
    .map(({ totalCents, ...purchase }) => ({ ...purchase, total: fromCents(totalCents) }))
}
