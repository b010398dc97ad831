/*
 * Puts a product into the outbox as a full snapshot, not as a list of changes. The snapshot is
 * read back through the caller's transaction, so the call must follow every write that the event
 * should show. The left joins keep a product that has no category or no balance row; its quantity
 * then reads 0.
 */
import { eq, sql } from 'drizzle-orm'
import { enqueueSyncEvent, mustExist, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { stockBalances } from '../stock/tables.ts'
import { categories, products } from '../tables.ts'

/** The payload of a product's outbox event. */
const selectPayload = prepared((db, id: Slot<string>) =>
  db
    .select({
      id: products.id,
      sku: products.sku,
      name: products.name,
      nameAr: products.nameAr,
      categoryId: products.categoryId,
      categoryName: categories.name,
      brandId: products.brandId,
      unitId: products.unitId,
      purchasePriceCents: products.purchasePriceCents,
      sellingPriceCents: products.sellingPriceCents,
      taxRateBps: products.taxRateBps,
      minStock: products.minStock,
      quantityOnHand: sql<number>`ifnull(${stockBalances.quantityOnHand}, 0)`,
      isActive: products.isActive,
      hasImage: sql`${products.imageMimeType} IS NOT NULL OR ${products.imageData} IS NOT NULL`.mapWith(
        Boolean,
      ),
    })
    .from(products)
    .leftJoin(categories, eq(categories.id, products.categoryId))
    .leftJoin(stockBalances, eq(stockBalances.productId, products.id))
    .where(eq(products.id, id)),
)

/** Writes the outbox event with the product as it now stands. */
export function enqueueProductEvent(tx: Tx, id: string, operation: 'created' | 'updated'): void {
  const payload = mustExist(selectPayload.get(tx, id))
  // Enabling and disabling are sent as 'updated' too; the receiver can tell them by `isActive` in
  // the payload.
  enqueueSyncEvent(tx, { entityType: 'product', entityId: id, operation, payload })
}
