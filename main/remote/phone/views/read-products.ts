/*
 * Turns a condition on products into complete phone products, with category, barcode, balance and
 * batch figures, in one query. Barcode and batch figures are subqueries tied to the outer product
 * row, so a product with several barcodes or batches does not repeat because of them.
 */
import { eq, type SQL, sql } from 'drizzle-orm'
import { productBatches, stockBalances } from '#main/catalog/stock/tables.ts'
import { categories, productBarcodes, products } from '#main/catalog/tables.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import type { PosSyncProduct } from '../shop-views.ts'

/**
 * The seq settles equal names, so a limited list cuts at the same place each time.
 */
export const BY_NAME = sql`${products.name} COLLATE NOCASE, ${products.seq}`

/** The matching products with their stock, by name. */
export async function readProducts(db: Db, matching: SQL): Promise<PosSyncProduct[]> {
  const { condition, expiresAt } = productBatches
  // One instant serves both expiry figures, so their date tests cannot overlap; a batch that
  // expires at exactly this time passes neither.
  const now = isoNow()
  const [rows] = await db.readApart(
    db
      .select({
        id: products.id,
        sku: products.sku,
        name: products.name,
        barcode: FIRST_BARCODE,
        nameAr: products.nameAr,
        categoryId: products.categoryId,
        categoryName: categories.name,
        purchasePriceCents: products.purchasePriceCents,
        sellingPriceCents: products.sellingPriceCents,
        taxRateBps: products.taxRateBps,
        quantityOnHand: sql<number>`ifnull(${stockBalances.quantityOnHand}, 0)`,
        minStock: products.minStock,
        trackExpiry: products.trackExpiry,
        nearestExpiry: ofBatches<string | null>(sql`min(${expiresAt}) FILTER (WHERE ${expiresAt} > ${now})`),
        expiredQty: unitsWhere(sql`${condition} = 'expired' OR ${expiresAt} < ${now}`),
        damagedQty: unitsWhere(sql`${condition} = 'damaged'`),
        isActive: products.isActive,
      })
      .from(products)
      .leftJoin(categories, eq(categories.id, products.categoryId))
      .leftJoin(stockBalances, eq(stockBalances.productId, products.id))
      .where(matching)
      .orderBy(BY_NAME),
  )
  // Nulls become undefined, which the 'expiring' filter of fetchProducts relies on when it
  // compares nearestExpiry with undefined.
  return rows.map(row => ({
    ...row,
    barcode: row.barcode ?? undefined,
    nameAr: row.nameAr ?? undefined,
    categoryId: row.categoryId ?? undefined,
    categoryName: row.categoryName ?? undefined,
    nearestExpiry: row.nearestExpiry ?? undefined,
    stockValueCents: row.purchasePriceCents * row.quantityOnHand,
    sales7dQty: 0,
    sales7dRevenueCents: 0,
  }))
}

/**
 * The lowest seq wins, and a product without barcodes gives null.
 */
const FIRST_BARCODE = sql<string | null>`(
  SELECT ${productBarcodes.barcode} FROM ${productBarcodes}
  WHERE ${productBarcodes.productId} = ${products.id} ORDER BY ${productBarcodes.seq} LIMIT 1)`

/** A figure over what is left of the product's batches. */
const ofBatches = <Value>(figure: SQL) => sql<Value>`(
  SELECT ${figure} FROM ${productBatches}
  WHERE ${productBatches.productId} = ${products.id} AND ${productBatches.quantityOnHand} > 0)`

/**
 * The sum is null when no batch matches, hence the 0. A batch can count in both figures, such as a
 * damaged one whose date has passed.
 */
const unitsWhere = (condition: SQL) =>
  ofBatches<number>(sql`ifnull(sum(${productBatches.quantityOnHand}) FILTER (WHERE ${condition}), 0)`)
