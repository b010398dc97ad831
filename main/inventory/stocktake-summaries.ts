import { type SQL, sql } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import type { SafeStocktakeSummary, StocktakeLineSummary } from '#contract/stocktakes.ts'
import type { Reader } from '#main/runtime/index.ts'

type SessionRow = Omit<SafeStocktakeSummary, 'actor' | 'lineCount' | 'lines'> & {
  readonly actorUserId: string | null
  readonly actorName: string | null
}

type LineRow = StocktakeLineSummary & { readonly stocktakeId: string }

export function findStocktake(db: Reader, id: string): SafeStocktakeSummary {
  const [stocktake] = readStocktakes(db, sql`WHERE "stocktake"."id" = ${id}`)
  if (!stocktake) throw notFound('The requested stocktake was not found.')
  return stocktake
}

/** Newest first. */
export const listStocktakes = (db: Reader): SafeStocktakeSummary[] => readStocktakes(db, sql``)

function readStocktakes(db: Reader, where: SQL): SafeStocktakeSummary[] {
  const sessions = db.all<SessionRow>(sql`
    SELECT "stocktake"."id", "label", "status", "notes", "actorUserId", "User"."displayName" AS "actorName",
      "completedAt", "stocktake"."createdAt", "stocktake"."updatedAt"
    FROM "StocktakeSession" AS "stocktake"
    LEFT JOIN "User" ON "User"."id" = "actorUserId" ${where}
    ORDER BY "stocktake"."createdAt" DESC, "stocktake"."seq" DESC`)
  const lines = db.all<LineRow>(sql`
    SELECT "line"."stocktakeId", "line"."id", "line"."productId", "Product"."sku" AS "productSku",
      "Product"."name" AS "productName", "expectedQty", "countedQty", "countedQty" - "expectedQty" AS "variance"
    FROM "StocktakeLine" AS "line"
    JOIN "StocktakeSession" AS "stocktake" ON "stocktake"."id" = "line"."stocktakeId"
    JOIN "Product" ON "Product"."id" = "line"."productId" ${where}
    ORDER BY "Product"."name" COLLATE NOCASE, "line"."seq"`)
  const linesOf = Map.groupBy(lines, line => line.stocktakeId)
  return sessions.map(({ actorUserId, actorName, ...session }) => {
    const own = linesOf.get(session.id) ?? []
    const actor = actorUserId ?? 'unknown'
    return {
      ...session,
      actor: { id: actor, displayName: actorName ?? actor },
      lineCount: own.length,
      lines: own.map(({ stocktakeId: _, ...line }) => line),
    }
  })
}
