import type { Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { enqueueProductEvent } from './product-payload.ts'
import { insertProduct, NEW_PRODUCT, type ProductFields } from './write-product.ts'

/** Creates a product without price, barcode or stock, and returns its id. The caller records the change. */
export function createPlainProduct(
  tx: Tx,
  fields: Pick<ProductFields, 'sku' | 'name' | 'unitId'> & Partial<Pick<ProductFields, 'nameAr'>>,
): string {
  const id = insertProduct(tx, {
    ...NEW_PRODUCT,
    ...fields,
    purchasePriceCents: 0,
    hasPurchasePrice: false,
    sellingPriceCents: 0,
    taxRateBps: uniformVatBps(tx),
  })
  enqueueProductEvent(tx, id, 'created')
  return id
}
