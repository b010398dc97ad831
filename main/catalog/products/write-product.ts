/*
 * Writes a product with its barcodes, price levels and image, and keeps its search row in step.
 * The functions that write take the caller's transaction and start none of their own, so a product
 * and its parts are stored together or not at all. They expect normalised values and don't check
 * for repeats or taken barcodes, which the caller does beforehand.
 */
import { eq, sql } from 'drizzle-orm'
import {
  insertRow,
  isoNow,
  newId,
  prepared,
  preparedSql,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { productBarcodes, productPriceLevels, products } from '../tables.ts'

/** All that is stored of a product but its image. */
export type ProductFields = Readonly<
  Omit<typeof products.$inferSelect, 'seq' | 'id' | 'createdAt' | 'updatedAt' | 'imageMimeType' | 'imageData'>
>

/** The defaults of a new product. */
export const NEW_PRODUCT = {
  nameAr: null,
  supplierName: null,
  description: null,
  categoryId: null,
  brandId: null,
  minStock: 0,
  maxStock: null,
  trackExpiry: false,
  isActive: true,
  taxCategory: 'S',
  taxExemptionCode: null,
  itemKind: 'sale',
} as const satisfies Partial<ProductFields>

/**
 * Among the barcodes of one product at most one is primary. normalizeBarcodes sees to that, not
 * this module.
 */
export interface Barcode {
  readonly barcode: string
  readonly isPrimary: boolean
}

export interface PriceLevel {
  readonly key: string
  readonly label: string
  readonly priceCents: number
}

interface ProductImage {
  /**
   * With null here the data is stored, but the product is shown as having no image.
   */
  readonly mimeType: string | null
  /** Base64. */
  readonly data: string
}

const deleteBarcodes = prepared((tx: Tx, productId: Slot<string>) =>
  tx.delete(productBarcodes).where(eq(productBarcodes.productId, productId)),
)
const deletePriceLevels = prepared((tx: Tx, productId: Slot<string>) =>
  tx.delete(productPriceLevels).where(eq(productPriceLevels.productId, productId)),
)
/**
 * Looks at the barcode table alone, so the barcodes of a disabled product count as owned too.
 */
const selectOwner = prepared((db, barcode: Slot<string>) =>
  db
    .select({ id: productBarcodes.productId })
    .from(productBarcodes)
    .where(eq(productBarcodes.barcode, barcode)),
)

/**
 * Builds the search row from what the tables hold at that moment, and skips the update when
 * nothing in it changed. Without ifnull, a product that lost its last barcode would give NULL, the
 * comparison would not be true, and the old barcode would stay searchable.
 */
const writeSearchText = preparedSql(
  (productId: Slot<string>) => sql`
    INSERT INTO "ProductSearch"
    SELECT "seq", "id", search_text("sku", "name", arabic_name("nameAr", "description")),
      search_names("sku", "name", arabic_name("nameAr", "description")),
      ifnull(
        (SELECT lower(group_concat("barcode", char(10))) FROM "ProductBarcode" WHERE "productId" = "Product"."id"), '')
    FROM "Product" WHERE "id" = ${productId}
    ON CONFLICT DO UPDATE
    SET "text" = "excluded"."text", "names" = "excluded"."names", "barcodes" = "excluded"."barcodes"
    WHERE ("text", "names", "barcodes") <> ("excluded"."text", "excluded"."names", "excluded"."barcodes")`,
)

/** Creates a product and returns its id. */
export function insertProduct(tx: Tx, product: ProductFields, barcodes: readonly Barcode[] = []): string {
  const id = newId()
  const now = isoNow()
  // The order matters: the barcodes refer to the product's id, and the search text is read back
  // from both tables, so it comes last.
  insertRow(tx, products, { ...product, id, createdAt: now, updatedAt: now })
  insertBarcodes(tx, id, barcodes)
  writeSearchText.run(tx, id)
  return id
}

/** The barcodes, where they are given, replace the product's. */
export function updateProduct(
  tx: Tx,
  id: string,
  changes: Partial<ProductFields>,
  barcodes?: readonly Barcode[],
): void {
  updateRow(tx, products, id, changes)
  // Undefined leaves the barcodes alone, while an empty list removes them all.
  if (barcodes) {
    // Deleting first keeps a barcode that appears in both the old and the new list from being
    // inserted a second time.
    deleteBarcodes.run(tx, id)
    insertBarcodes(tx, id, barcodes)
  }
  // Needed even without new barcodes, because the SKU, names and description feed the search text
  // too.
  writeSearchText.run(tx, id)
}

function insertBarcodes(tx: Tx, productId: string, barcodes: readonly Barcode[]): void {
  for (const barcode of barcodes) insertRow(tx, productBarcodes, { ...barcode, productId })
}

/** Null removes the stored image. */
export const writeProductImage = (tx: Tx, id: string, image: ProductImage | null): void =>
  updateRow(tx, products, id, { imageMimeType: image?.mimeType ?? null, imageData: image?.data ?? null })

/**
 * The given list is the whole new state, so an empty one clears the levels. They are no part of
 * the search text, which needs no refresh here.
 */
export function replacePriceLevels(tx: Tx, productId: string, levels: readonly PriceLevel[]): void {
  deletePriceLevels.run(tx, productId)
  for (const level of levels) insertRow(tx, productPriceLevels, { ...level, productId })
}

/** The barcodes among these that belong to another product, in the order given. */
export const takenBarcodes = (db: Reader, barcodes: readonly string[], productId?: string): string[] =>
  barcodes.filter(barcode => {
    // On an update the product's own barcodes pass. On a create productId is undefined, so any
    // owner makes the barcode taken.
    const owner = selectOwner.get(db, barcode)
    return owner !== undefined && owner.id !== productId
  })
