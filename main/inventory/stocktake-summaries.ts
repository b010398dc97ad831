import { desc, eq, getTableColumns, sql } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { users } from '#main/access/tables.ts'
import { products } from '#main/catalog/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import { stocktakeLines, stocktakeSessions } from './tables.ts'

/** The order in which a stocktake shows its lines and corrects them. */
export const LINE_ORDER = [sql`${products.name} COLLATE NOCASE`, stocktakeLines.seq]

export function findStocktake(db: Reader, id: string): SafeStocktakeSummary {
  const [stocktake] = readStocktakes(db, id)
  if (!stocktake) throw notFound('The requested stocktake was not found.')
  return stocktake
}

/** Newest first. */
export const listStocktakes = (db: Reader): SafeStocktakeSummary[] => readStocktakes(db)

function readStocktakes(db: Reader, onlyId?: string): SafeStocktakeSummary[] {
  const { seq, ...session } = getTableColumns(stocktakeSessions)
  const sessions = db
    .select({ ...session, actorName: users.displayName })
    .from(stocktakeSessions)
    .leftJoin(users, eq(users.id, session.actorUserId))
    .where(onlyId === undefined ? undefined : eq(session.id, onlyId))
    .orderBy(desc(session.createdAt), desc(seq))
    .all()
  const linesOf = Map.groupBy(readLines(db, onlyId), row => row.stocktakeId)
  return sessions.map(({ actorUserId, actorName, ...session }) => {
    const lines = (linesOf.get(session.id) ?? []).map(row => row.line)
    const actor = actorUserId ?? 'unknown'
    return {
      ...session,
      actor: { id: actor, displayName: actorName ?? actor },
      lineCount: lines.length,
      lines,
    }
  })
}

function readLines(db: Reader, onlyId: string | undefined) {
  const { id, stocktakeId, productId, expectedQty, countedQty } = stocktakeLines
  const variance = sql<number | null>`${countedQty} - ${expectedQty}`
  return db
    .select({
      stocktakeId,
      line: {
        id,
        productId,
        productSku: products.sku,
        productName: products.name,
        expectedQty,
        countedQty,
        variance,
      },
    })
    .from(stocktakeLines)
    .innerJoin(products, eq(products.id, productId))
    .where(onlyId === undefined ? undefined : eq(stocktakeId, onlyId))
    .orderBy(...LINE_ORDER)
    .all()
}
