import { type SQL, sql } from 'drizzle-orm'

/** A condition on "Purchase": some of its goods weren't returned. A purchase that was mistyped goes back whole. */
export const keepsGoods = keeps(sql`1`)

/** The same for one product: a mistyped line goes back alone. */
export const keepsProduct = (productId: SQL): SQL => keeps(sql`+"productId" = ${productId}`) // + leaves its index aside

function keeps(goods: SQL): SQL {
  return sql`(
    SELECT sum("quantity") FROM "PurchaseLineItem" WHERE "purchaseId" = "Purchase"."id" AND ${goods}
  ) > ifnull((
    SELECT sum("quantity") FROM "PurchaseLineItem" WHERE ${goods} AND "purchaseId" IN (
      SELECT "id" FROM "Purchase" AS "Return" WHERE "originalPurchaseId" = "Purchase"."id")
  ), 0)`
}
