import { sql } from 'drizzle-orm'
import type { VatCategory } from '#common/vat-exemptions.ts'
import type { ProductItemKind } from '#contract/products.ts'
import { isoNow, newId, type Reader, type Tx } from '#main/runtime/index.ts'

/** All that is stored of a product but its image. */
export interface ProductFields {
  readonly sku: string
  readonly name: string
  readonly nameAr: string | null
  readonly supplierName: string | null
  readonly description: string | null
  readonly categoryId: string | null
  readonly brandId: string | null
  readonly unitId: string
  readonly purchasePriceCents: number
  readonly sellingPriceCents: number
  readonly taxRateBps: number
  readonly minStock: number
  readonly maxStock: number | null
  readonly trackExpiry: boolean
  readonly isActive: boolean
  readonly taxCategory: VatCategory
  readonly taxExemptionCode: string | null
  readonly itemKind: ProductItemKind
}

/** What a new product has where nothing else is said. */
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

export interface Barcode {
  readonly barcode: string
  readonly isPrimary: boolean
}

export interface PriceLevel {
  readonly key: string
  readonly label: string
  readonly priceCents: number
}

export interface ProductImage {
  readonly mimeType: string | null
  /** Base64. */
  readonly data: string
}

// Plain SQL in this file: an import writes tens of thousands of products.

/** Creates a product without barcodes, and gives its id. */
export function insertProduct(tx: Tx, product: ProductFields): string {
  const id = newId()
  const now = isoNow()
  tx.run(sql`
    INSERT INTO "Product" (
      "id", "sku", "name", "nameAr", "supplierName", "description", "categoryId", "brandId", "unitId",
      "purchasePriceCents", "sellingPriceCents", "taxRateBps", "minStock", "maxStock", "trackExpiry", "isActive",
      "taxCategory", "taxExemptionCode", "itemKind", "createdAt", "updatedAt"
    ) VALUES (
      ${id}, ${product.sku}, ${product.name}, ${product.nameAr}, ${product.supplierName}, ${product.description},
      ${product.categoryId}, ${product.brandId}, ${product.unitId}, ${product.purchasePriceCents},
      ${product.sellingPriceCents}, ${product.taxRateBps}, ${product.minStock}, ${product.maxStock},
      ${Number(product.trackExpiry)}, ${Number(product.isActive)}, ${product.taxCategory},
      ${product.taxExemptionCode}, ${product.itemKind}, ${now}, ${now}
    )`)
  return id
}

export function updateProduct(tx: Tx, id: string, product: ProductFields): void {
  tx.run(sql`
    UPDATE "Product" SET
      "sku" = ${product.sku}, "name" = ${product.name}, "nameAr" = ${product.nameAr},
      "supplierName" = ${product.supplierName}, "description" = ${product.description},
      "categoryId" = ${product.categoryId}, "brandId" = ${product.brandId}, "unitId" = ${product.unitId},
      "purchasePriceCents" = ${product.purchasePriceCents}, "sellingPriceCents" = ${product.sellingPriceCents},
      "taxRateBps" = ${product.taxRateBps}, "minStock" = ${product.minStock}, "maxStock" = ${product.maxStock},
      "trackExpiry" = ${Number(product.trackExpiry)}, "isActive" = ${Number(product.isActive)},
      "taxCategory" = ${product.taxCategory}, "taxExemptionCode" = ${product.taxExemptionCode},
      "itemKind" = ${product.itemKind}, "updatedAt" = ${isoNow()}
    WHERE "id" = ${id}`)
}

export function setProductActive(tx: Tx, id: string, isActive: boolean): void {
  tx.run(
    sql`UPDATE "Product" SET "isActive" = ${Number(isActive)}, "updatedAt" = ${isoNow()} WHERE "id" = ${id}`,
  )
}

/** Without an image, the one that is stored goes. */
export function writeProductImage(tx: Tx, id: string, image: ProductImage | null): void {
  tx.run(sql`
    UPDATE "Product" SET "imageMimeType" = ${image?.mimeType ?? null}, "imageData" = ${image?.data ?? null}
    WHERE "id" = ${id}`)
}

/** Gives the product these barcodes in place of those it has. */
export function replaceBarcodes(tx: Tx, productId: string, barcodes: readonly Barcode[]): void {
  tx.run(sql`DELETE FROM "ProductBarcode" WHERE "productId" = ${productId}`)
  for (const { barcode, isPrimary } of barcodes)
    tx.run(sql`
      INSERT INTO "ProductBarcode" ("id", "productId", "barcode", "isPrimary")
      VALUES (${newId()}, ${productId}, ${barcode}, ${Number(isPrimary)})`)
}

export function replacePriceLevels(tx: Tx, productId: string, levels: readonly PriceLevel[]): void {
  tx.run(sql`DELETE FROM "ProductPriceLevel" WHERE "productId" = ${productId}`)
  for (const { key, label, priceCents } of levels)
    tx.run(sql`
      INSERT INTO "ProductPriceLevel" ("id", "productId", "key", "label", "priceCents")
      VALUES (${newId()}, ${productId}, ${key}, ${label}, ${priceCents})`)
}

/** The barcodes among these that belong to another product, in the order given. */
export const takenBarcodes = (db: Reader, barcodes: readonly string[], productId?: string): string[] =>
  barcodes.filter(barcode => {
    const owner = db.get<{ productId: string } | undefined>(
      sql`SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${barcode}`,
    )
    return owner !== undefined && owner.productId !== productId
  })
