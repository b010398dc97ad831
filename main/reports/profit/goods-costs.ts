import { sql } from 'drizzle-orm'
import { ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { saleLineItems, sales } from '#main/sales/tables.ts'
import { type Period, saleRangeWhere } from '../period.ts'

/** What the goods of a period had cost, by product. Each return has a row of its own. */
export interface GoodsCosts {
  readonly productId: string
  readonly returnId: string | null
  /** By the stock's records; negative for goods that came back. */
  readonly costCents: number
  /** The lines whose goods have no known cost. */
  readonly unvaluedLines: number
}

/**
 * A document's lines and its stock movements meet in one sorted list: SQLite reads that four times faster than it looks up
 * the movements of each line.
 */
export const goodsCosts = (period: Period) => sql<GoodsCosts>`
  WITH "document" AS (
    SELECT ${sales.seq} AS "document", ${sales.id} AS "documentId", ${sales.kind} AS "kind"
    FROM ${sales} WHERE ${saleRangeWhere(period)}
  ),
  "entry" AS (
    SELECT "document", "kind", "productId", 1 AS "line", NULL AS "moved", NULL AS "valueCents",
      "productSku" = ${UNMATCHED_ITEMS_SKU} AS "isUnmatched"
    FROM "document" CROSS JOIN ${saleLineItems} ON "saleId" = "documentId"
    WHERE "productSku" <> ${ONLINE_FEES_SKU}
    UNION ALL
    SELECT "document", "kind", "productId", NULL, 1, "valueCents", 0
    FROM "document" CROSS JOIN ${inventoryMovements} ON "referenceId" = "documentId" AND "referenceType" = 'Sale'
  ),
  "goods" AS (
    SELECT "productId", count("line") AS "lines", -ifnull(sum("valueCents"), 0) AS "costCents",
      iif("kind" = 'return' AND NOT sum("isUnmatched"), "document", NULL) AS "return",
      -- a debit note moves no goods
      "kind" <> 'debit' AND (
        sum("isUnmatched") OR count("moved") = 0 OR count("valueCents") < count("moved")
      ) AS "isUnvalued"
    FROM "entry" GROUP BY "document", "productId" HAVING "lines" > 0
  )
  SELECT "productId", (SELECT ${sales.id} FROM ${sales} WHERE ${sales.seq} = "return") AS "returnId",
    sum("costCents") AS "costCents", sum(iif("isUnvalued", "lines", 0)) AS "unvaluedLines"
  FROM "goods" GROUP BY "productId", "return"`
