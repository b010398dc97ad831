/*
 * Finds the one product that stands for all unknown items by its fixed SKU, and creates it if
 * there is none. Lookup, creation and the change record run in the caller's transaction, so a
 * rollback takes back all of them.
 */
import { eq } from 'drizzle-orm'
import { UNMATCHED_ITEMS_NAME, UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { recordChange } from '#main/access/index.ts'
import { createPlainProduct, usableUnitId } from '#main/catalog/index.ts'
import { products } from '#main/catalog/tables.ts'
import { prepared, type Tx } from '#main/runtime/index.ts'

const UNIT = { name: 'قطعة', symbol: 'PCS' }

const selectProduct = prepared(db =>
  db.select({ id: products.id }).from(products).where(eq(products.sku, UNMATCHED_ITEMS_SKU)),
)

/** The product as which items are sold that the catalog doesn't know, made when it is first needed. */
export function unmatchedItemsId(tx: Tx): string {
  const existing = selectProduct.get(tx)
  if (existing) return existing.id
  const names = { sku: UNMATCHED_ITEMS_SKU, name: UNMATCHED_ITEMS_NAME }
  const id = createPlainProduct(tx, { ...names, unitId: usableUnitId(tx, UNIT) })
  // Written only on creation, not on later lookups. The actor is null because no user asked for
  // the product.
  recordChange(tx, {
    actor: null,
    action: 'product.platform-misc-create',
    entity: 'Product',
    entityId: id,
    newValue: { sku: UNMATCHED_ITEMS_SKU, purpose: 'unmatched platform items' },
  })
  return id
}
