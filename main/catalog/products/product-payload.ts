import { sql } from 'drizzle-orm'
import { enqueueSyncEvent, type Tx } from '#main/runtime/index.ts'

interface StoredProduct {
  readonly id: string
  readonly sku: string
  readonly name: string
  readonly nameAr: string | null
  readonly categoryId: string | null
  readonly categoryName: string | null
  readonly brandId: string | null
  readonly unitId: string
  readonly purchasePriceCents: number
  readonly sellingPriceCents: number
  readonly taxRateBps: number
  readonly minStock: number
  readonly isActive: number
  readonly hasImage: number
  readonly quantityOnHand: number
}

/** A product as the central server gets it. */
const buildProductPayload = ({ isActive, hasImage, ...product }: StoredProduct) => ({
  ...product,
  isActive: Boolean(isActive),
  hasImage: Boolean(hasImage),
})

/** Tells the central server of the product as it now stands. */
export function announceProduct(tx: Tx, id: string, operation: 'created' | 'updated'): void {
  const product = tx.get<StoredProduct>(sql`
    SELECT "product"."id", "sku", "product"."name", "nameAr", "categoryId", "category"."name" AS "categoryName",
      "brandId", "unitId", "purchasePriceCents", "sellingPriceCents", "taxRateBps", "minStock",
      "product"."isActive", "imageMimeType" IS NOT NULL OR "imageData" IS NOT NULL AS "hasImage",
      ifnull("quantityOnHand", 0) AS "quantityOnHand"
    FROM "Product" AS "product"
    LEFT JOIN "Category" AS "category" ON "category"."id" = "categoryId"
    LEFT JOIN "StockBalance" ON "StockBalance"."productId" = "product"."id"
    WHERE "product"."id" = ${id}`)
  enqueueSyncEvent(tx, {
    entityType: 'product',
    entityId: id,
    operation,
    payload: buildProductPayload(product),
  })
}
