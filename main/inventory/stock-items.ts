import { eq, type SQL, sql } from 'drizzle-orm'
import type { InventoryListQuery } from '#contract/inventory.ts'
import { productsContaining } from '#main/catalog/index.ts'
import { products } from '#main/catalog/tables.ts'
import { inSlices, isoNow, type Reader, where } from '#main/runtime/index.ts'
import { endOfExpiryWarning } from '#main/settings/index.ts'

const SLICE_PRODUCTS = 2500

type ProductFilter = Pick<InventoryListQuery, 'search' | 'productId' | 'categoryId'>

/** The `seq` of every active product that passes the filter, by name. */
export function activeProducts(
  db: Reader,
  { search, productId, categoryId }: Partial<ProductFilter> = {},
): number[] {
  const wanted = where(
    eq(products.isActive, true),
    productId ? eq(products.id, productId) : undefined,
    categoryId ? eq(products.categoryId, categoryId) : undefined,
  )
  // as one text: a row for each of 50,000 products costs several times as much
  const { list } = db.get<{ list: string }>(sql`
    SELECT json_group_array("seq") AS "list"
    FROM (SELECT "seq" FROM "Product" ${wanted} ORDER BY "name" COLLATE NOCASE, "seq")`)
  const seqs: number[] = JSON.parse(list)
  if (!search) return seqs
  // SQLite takes three times as long to join a text that most products contain
  const found = productsContaining(db, search)
  return seqs.filter(seq => found.has(seq))
}

/** For `withStockItems`: slices that are read without holding the till, in the order of the table. */
export const inReadingSlices = (seqs: readonly number[]): AsyncGenerator<number[]> =>
  inSlices(Array.from(Uint32Array.from(seqs).sort()), SLICE_PRODUCTS)

/**
 * Starts a query with the CTE "item": these products with their stock, value and status. The list, the alerts and
 * the valuation all read from it, so they agree.
 */
export function withStockItems(db: Reader, seqs: readonly number[]): SQL {
  const now = isoNow()
  const soon = endOfExpiryWarning(db, now)
  const wanted = sql`"Product"."seq" IN (SELECT "value" FROM json_each(${JSON.stringify(seqs)}))`
  return sql`
    WITH "ageing" AS (
      -- a damaged batch past its date counts as damaged and as expired
      SELECT "productId",
        sum(iif("condition" = 'damaged', "quantityOnHand", 0)) AS "damaged",
        sum(iif("condition" = 'expired' OR "expiresAt" < ${now}, "quantityOnHand", 0)) AS "expired",
        sum(iif("condition" <> 'expired' AND "expiresAt" BETWEEN ${now} AND ${soon}, "quantityOnHand", 0))
          AS "expiringSoon"
      FROM "Product" CROSS JOIN "ProductBatch" ON "productId" = "Product"."id"
      WHERE ${wanted} AND "quantityOnHand" > 0 AND ("condition" <> 'good' OR "expiresAt" <= ${soon})
      GROUP BY "productId"
    ),
    "stock" AS (
      SELECT "Product"."seq", "Product"."id", "sku", "Product"."name", "categoryId", "unitId", "minStock", "maxStock",
        "purchasePriceCents", "trackExpiry", ifnull("balance"."quantityOnHand", 0) AS "quantityOnHand",
        ifnull("damaged", 0) AS "damagedQuantity", ifnull("expired", 0) AS "expiredQuantity",
        ifnull("expiringSoon", 0) AS "expiringSoonQuantity",
        "cost"."quantity" AS "costQuantity", "cost"."valueCents" AS "costCents",
        (
          SELECT min("expiresAt") FROM "ProductBatch"
          WHERE "productId" = "Product"."id" AND "ProductBatch"."quantityOnHand" > 0
            AND "condition" = 'good' AND "expiresAt" >= ${now}
        ) AS "nearestExpiry"
      FROM "Product"
      LEFT JOIN "StockBalance" AS "balance" ON "balance"."productId" = "Product"."id"
      LEFT JOIN "ProductCostState" AS "cost" ON "cost"."productId" = "Product"."id"
      LEFT JOIN "ageing" ON "ageing"."productId" = "Product"."id"
      WHERE ${wanted}
    ),
    "item" AS (
      SELECT *,
        CASE
          WHEN "quantityOnHand" = 0 THEN 0
          WHEN "quantityOnHand" = "costQuantity" THEN "costCents"
        END AS "valueCents",
        CASE
          WHEN "expiredQuantity" > 0 THEN 'expired'
          WHEN "damagedQuantity" > 0 THEN 'damaged'
          WHEN "quantityOnHand" <= 0 THEN 'out'
          WHEN "quantityOnHand" <= "minStock" THEN 'low'
          ELSE 'ok'
        END AS "status"
      FROM "stock"
    )`
}
