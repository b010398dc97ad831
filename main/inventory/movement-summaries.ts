import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type {
  InventoryMovementListQuery,
  InventoryMovementListResult,
  SafeInventoryMovementSummary,
} from '#contract/inventory.ts'
import { products } from '#main/catalog/index.ts'
import { changedRow, contains, type Reader, rowsOfPage, where } from '#main/runtime/index.ts'

type MovementRow = Omit<SafeInventoryMovementSummary, 'unitCost' | 'actor'> & {
  readonly unitCostCents: number | null
  readonly actorUserId: string | null
  readonly actorName: string | null
}

export function findMovement(db: Reader, id: string): SafeInventoryMovementSummary {
  return mapMovement(changedRow(db.get(sql`${SUMMARIES} WHERE "movement"."id" = ${id}`)))
}

/** Newest first. */
export function listMovements(db: Reader, query: InventoryMovementListQuery): InventoryMovementListResult {
  const { search, productId, type, page, pageSize } = query
  const { limit, offset } = rowsOfPage(query)
  const wanted = where(
    productId ? sql`"productId" = ${productId}` : undefined,
    type ? sql`"type" = ${type}` : undefined,
    search
      ? sql`"productId" IN (
          SELECT "id" FROM "Product" WHERE ${contains(products.name, search)} OR ${contains(products.sku, search)}
        )`
      : undefined,
  )
  const order = sql`ORDER BY "movement"."createdAt" DESC, "movement"."seq" DESC`
  // the page is found first, so that nothing is joined to the rows before it
  const rows = db.all<MovementRow>(sql`
    ${SUMMARIES} WHERE "movement"."seq" IN (
      SELECT "seq" FROM "InventoryMovement" AS "movement" ${wanted} ${order} LIMIT ${limit} OFFSET ${offset}
    ) ${order}`)
  const { total } = db.get<{ total: number }>(
    sql`SELECT count(*) AS "total" FROM "InventoryMovement" ${wanted}`,
  )
  return { items: rows.map(mapMovement), total, page, pageSize }
}

const SUMMARIES = sql`
  SELECT "movement"."id", "movement"."productId", "Product"."sku" AS "productSku", "Product"."name" AS "productName",
    "movement"."type", "movement"."quantityDelta", "movement"."referenceType", "movement"."referenceId",
    "movement"."notes", "movement"."unitCostCents", "movement"."condition", "movement"."expiresAt",
    "movement"."actorUserId", "User"."displayName" AS "actorName", "movement"."createdAt"
  FROM "InventoryMovement" AS "movement"
  LEFT JOIN "Product" ON "Product"."id" = "movement"."productId"
  LEFT JOIN "User" ON "User"."id" = "movement"."actorUserId"`

const mapMovement = ({ unitCostCents, actorUserId, actorName, ...movement }: MovementRow) => ({
  ...movement,
  unitCost: unitCostCents === null ? null : fromCents(unitCostCents),
  actor: actorUserId === null ? null : { id: actorUserId, displayName: actorName ?? actorUserId },
})
