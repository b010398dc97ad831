import { and, desc, eq, sql } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { users } from '#main/access/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { countRows, findRow, type Reader } from '#main/runtime/index.ts'
import { stocktakeLines, stocktakeSessions } from './tables.ts'

/** The order in which a stocktake shows its lines and corrects them. */
export const LINE_ORDER = [sql`${products.name} COLLATE NOCASE`, stocktakeLines.seq]

/** Newest first. */
export const stocktakeIds = (db: Reader): string[] =>
  db
    .select({ id: stocktakeSessions.id })
    .from(stocktakeSessions)
    .orderBy(desc(stocktakeSessions.createdAt), desc(stocktakeSessions.seq))
    .all()
    .map(({ id }) => id)

/** With all its lines, or with the line of one product. */
export const findStocktake = (db: Reader, id: string, onlyProductId?: string): SafeStocktakeSummary => ({
  ...findWithoutLines(db, id),
  lines: readLines(db, id, onlyProductId),
})

export function findWithoutLines(db: Reader, id: string): SafeStocktakeSummary {
  const row = findRow(db, stocktakeSessions, id)
  if (!row) throw notFound(stockMessages.stocktakeNotFound)
  const { seq, actorUserId, leftOutCount, ...session } = row
  const actorId = actorUserId ?? 'unknown'
  return {
    ...session,
    actor: { id: actorId, displayName: findRow(db, users, actorId)?.displayName ?? actorId },
    lineCount: countRows(db, stocktakeLines, eq(stocktakeLines.stocktakeId, id)),
    ...(leftOutCount > 0 && { leftOutCount }),
    lines: [],
  }
}

function readLines(db: Reader, stocktakeId: string, onlyProductId: string | undefined) {
  const { id, productId, expectedQty, countedQty } = stocktakeLines
  const variance = sql<number | null>`${countedQty} - ${expectedQty}`
  const ofProduct = onlyProductId === undefined ? undefined : eq(productId, onlyProductId)
  return db
    .select({
      id,
      productId,
      productSku: products.sku,
      productName: products.name,
      productNameAr: sql<string | null>`arabic_name(${products.nameAr}, ${products.description})`,
      expectedQty,
      countedQty,
      variance,
    })
    .from(stocktakeLines)
    .innerJoin(products, eq(products.id, productId))
    .where(and(eq(stocktakeLines.stocktakeId, stocktakeId), ofProduct))
    .orderBy(...LINE_ORDER)
    .all()
}
