import { sql } from 'drizzle-orm'
import type { Reader } from '#main/runtime/index.ts'
import type { ProductRow } from '../products/product-row.ts'
import type { ProductFields } from '../products/write-product.ts'

export interface StoredProduct {
  readonly id: string
  readonly fields: ProductFields
  /** The primary one first. */
  readonly barcodes: readonly string[]
}

type Row = Pick<ProductRow, 'id' | keyof ProductFields>

export function findStoredProduct(db: Reader, sku: string): StoredProduct | undefined {
  const row = db.get<Row | undefined>(sql`
    SELECT "id", "sku", "name", "nameAr", "supplierName", "description", "categoryId", "brandId", "unitId",
      "purchasePriceCents", "sellingPriceCents", "taxRateBps", "minStock", "maxStock", "trackExpiry", "isActive",
      "taxCategory", "taxExemptionCode", "itemKind"
    FROM "Product" WHERE "sku" = ${sku}`)
  if (!row) return undefined
  const { id, ...fields } = row
  const barcodes = db.all<{ barcode: string }>(sql`
    SELECT "barcode" FROM "ProductBarcode" WHERE "productId" = ${id} ORDER BY "isPrimary" DESC, "barcode"`)
  return {
    id,
    fields: { ...fields, trackExpiry: Boolean(row.trackExpiry), isActive: Boolean(row.isActive) },
    barcodes: barcodes.map(({ barcode }) => barcode),
  }
}
