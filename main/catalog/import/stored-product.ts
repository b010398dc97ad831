/*
 * Looks up one product by its SKU and returns it in the shape that imported rows are compared
 * with: id, writable fields and barcodes. The barcodes come from a second query, which runs once
 * the product is found.
 */
import { desc, eq, getTableColumns } from 'drizzle-orm'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import type { ProductFields } from '../products/write-product.ts'
import { productBarcodes, products } from '../tables.ts'

export interface StoredProduct {
  readonly id: string
  readonly fields: ProductFields
  /** The primary one first. */
  readonly barcodes: readonly string[]
}

/**
 * The columns named before the rest are left out of the query, so timestamps and image data never
 * enter a comparison of fields.
 */
const { seq, createdAt, updatedAt, imageMimeType, imageData, ...idAndFields } = getTableColumns(products)

const selectBySku = prepared((db, sku: Slot<string>) =>
  db.select(idAndFields).from(products).where(eq(products.sku, sku)),
)
/**
 * The fixed order matters: updateImported compares this list position by position.
 */
const selectBarcodes = prepared((db, productId: Slot<string>) =>
  db
    .select({ barcode: productBarcodes.barcode })
    .from(productBarcodes)
    .where(eq(productBarcodes.productId, productId))
    .orderBy(desc(productBarcodes.isPrimary), productBarcodes.barcode),
)

export function findStoredProduct(db: Reader, sku: string): StoredProduct | undefined {
  const row = selectBySku.get(db, sku)
  if (!row) return undefined
  const { id, ...fields } = row
  return { id, fields, barcodes: selectBarcodes.all(db, id).map(({ barcode }) => barcode) }
}
