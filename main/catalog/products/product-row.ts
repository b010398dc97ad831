import { getTableColumns, sql } from 'drizzle-orm'
import { products } from '../tables.ts'
import type { ProductFields } from './write-product.ts'

/** A product as plain SQL returns it: booleans as 0 or 1, lists as JSON. The image is read separately. */
export interface ProductRow extends Omit<ProductFields, 'hasPurchasePrice' | 'trackExpiry' | 'isActive'> {
  readonly id: string
  readonly hasPurchasePrice: number
  readonly trackExpiry: number
  readonly isActive: number
  readonly imageMimeType: string | null
  readonly createdAt: string
  readonly updatedAt: string
  readonly categoryName: string | null
  readonly brandName: string | null
  readonly unitName: string
  readonly unitSymbol: string
  readonly quantityOnHand: number
  /** The earliest expiry among the batches in stock; null if one of them has no date. */
  readonly expiresAt: string | null
  /** The primary one first. */
  readonly barcodes: string
  readonly priceLevels: string
}

// the image is read separately, being long
const { imageData: _, ...columns } = getTableColumns(products)
const COLUMNS = Object.keys(columns).map(column => `"Product"."${column}"`)

/** The SELECT shared by product lists, scans and single lookups. */
export const SELECT_PRODUCTS = sql.raw(`
  SELECT ${COLUMNS},
    "Category"."name" AS "categoryName", "Brand"."name" AS "brandName",
    "Unit"."name" AS "unitName", "Unit"."symbol" AS "unitSymbol",
    ifnull("quantityOnHand", 0) AS "quantityOnHand",
    (SELECT "expiresAt" FROM "ProductBatch" WHERE "productId" = "Product"."id" AND "quantityOnHand" > 0
      ORDER BY "expiresAt" LIMIT 1) AS "expiresAt",
    (SELECT json_group_array(json_array("id", "barcode", "isPrimary") ORDER BY "isPrimary" DESC, "barcode")
      FROM "ProductBarcode" WHERE "productId" = "Product"."id") AS "barcodes",
    (SELECT json_group_array(json_array("id", "key", "label", "priceCents") ORDER BY "key")
      FROM "ProductPriceLevel" WHERE "productId" = "Product"."id") AS "priceLevels"
  FROM "Product"
  JOIN "Unit" ON "Unit"."id" = "unitId"
  LEFT JOIN "Category" ON "Category"."id" = "categoryId"
  LEFT JOIN "Brand" ON "Brand"."id" = "brandId"
  LEFT JOIN "StockBalance" ON "StockBalance"."productId" = "Product"."id"`)
