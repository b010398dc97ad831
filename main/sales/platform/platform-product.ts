import { eq } from 'drizzle-orm'
import { ONLINE_FEES_NAME, ONLINE_FEES_NAME_AR, ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { UNMATCHED_ITEMS_NAME, UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { recordChange } from '#main/access/index.ts'
import { createPlainProduct, usableUnitId } from '#main/catalog/index.ts'
import { products } from '#main/catalog/tables.ts'
import { prepared, type Slot, type Tx } from '#main/runtime/index.ts'

const UNIT = { name: 'قطعة', symbol: 'PCS' }

const selectProduct = prepared((db, sku: Slot<string>) =>
  db.select({ id: products.id }).from(products).where(eq(products.sku, sku)),
)

type PlatformProduct = Omit<Parameters<typeof createPlainProduct>[1], 'unitId'>

/** A product that only online orders are sold with, made when it is first needed. */
function platformProductId(tx: Tx, product: PlatformProduct, purpose: string): string {
  const { sku } = product
  const existing = selectProduct.get(tx, sku)
  if (existing) return existing.id
  const id = createPlainProduct(tx, { ...product, unitId: usableUnitId(tx, UNIT) })
  recordChange(tx, {
    actor: null,
    action: 'product.platform-misc-create',
    entity: 'Product',
    entityId: id,
    newValue: { sku, purpose },
  })
  return id
}

const UNMATCHED_ITEMS = { sku: UNMATCHED_ITEMS_SKU, name: UNMATCHED_ITEMS_NAME }
/** As which items are sold that the catalog doesn't know. */
export const unmatchedItemsId = (tx: Tx): string =>
  platformProductId(tx, UNMATCHED_ITEMS, 'unmatched platform items')

const ONLINE_FEES = { sku: ONLINE_FEES_SKU, name: ONLINE_FEES_NAME, nameAr: ONLINE_FEES_NAME_AR }
/** As which the rest of an order's total is sold. */
export const onlineFeesId = (tx: Tx): string =>
  platformProductId(tx, ONLINE_FEES, 'what online orders cost beyond their dishes')
