import { sql } from 'drizzle-orm'

/** A condition on "Purchase": some of its goods weren't returned. A purchase that was mistyped goes back whole. */
export const keepsGoods = sql`(
  SELECT sum("quantity") FROM "PurchaseLineItem" WHERE "purchaseId" = "Purchase"."id"
) > ifnull((
  SELECT sum("quantity") FROM "PurchaseLineItem" WHERE "purchaseId" IN (
    SELECT "id" FROM "Purchase" AS "Return" WHERE "originalPurchaseId" = "Purchase"."id")
), 0)`
