/*
 * Reads stocktakes into the summaries sent to the client. The session, its actor and the line
 * count come from `findWithoutLines`; `findStocktake` adds the lines to that, so an unknown id
 * fails before any lines are read. Other queries can share the sorting through `LINE_ORDER`, which
 * needs the products joined.
 */
import { and, desc, eq, sql } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { users } from '#main/access/tables.ts'
import { stockBalances } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import { countRows, findRow, type Reader } from '#main/runtime/index.ts'
import { lineCount, lineDifference } from './line-figures.ts'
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
export function findStocktake(db: Reader, id: string, onlyProductId?: string): SafeStocktakeSummary {
  const stocktake = findWithoutLines(db, id)
  return { ...stocktake, lines: readLines(db, stocktake, onlyProductId) }
}

export function findWithoutLines(db: Reader, id: string): SafeStocktakeSummary {
  const row = findRow(db, stocktakeSessions, id)
  if (!row) throw notFound(stockMessages.stocktakeNotFound)
  // `seq` is kept out of the summary, and `leftOutCount` goes back in only when products were left
  // out.
  const { seq, actorUserId, leftOutCount, ...session } = row
  // A session without an actor, or with one whose user row isn't found, still gets a name:
  // 'unknown' or the bare id.
  const actorId = actorUserId ?? 'unknown'
  return {
    ...session,
    actor: { id: actorId, displayName: findRow(db, users, actorId)?.displayName ?? actorId },
    lineCount: countRows(db, stocktakeLines, eq(stocktakeLines.stocktakeId, id)),
    ...(leftOutCount > 0 && { leftOutCount }),
    lines: [],
  }
}

function readLines(db: Reader, { id, status }: SafeStocktakeSummary, onlyProductId: string | undefined) {
  const { productId, stocktakeId, expectedQty, balanceWhenCounted } = stocktakeLines
  // An open line not yet counted follows the stock: started at 10 with 2 sold since, it proposes
  // 8. Once the session is closed, it shows the quantity of the start, so later trade doesn't
  // alter it. A counted line uses `balanceWhenCounted` in both cases.
  const uncounted = status === 'open' ? sql`ifnull(${stockBalances.quantityOnHand}, 0)` : expectedQty
  // `and` leaves out an undefined condition, so without a product the query returns the whole
  // list.
  const ofProduct = onlyProductId === undefined ? undefined : eq(productId, onlyProductId)
  return db
    .select({
      id: stocktakeLines.id,
      productId,
      productSku: products.sku,
      productName: products.name,
      productNameAr: sql<string | null>`arabic_name(${products.nameAr}, ${products.description})`,
      expectedQty: sql<number>`ifnull(${balanceWhenCounted}, ${uncounted})`,
      countedQty: lineCount,
      variance: lineDifference,
    })
    .from(stocktakeLines)
    .innerJoin(products, eq(products.id, productId))
    .leftJoin(stockBalances, eq(stockBalances.productId, productId))
    .where(and(eq(stocktakeId, id), ofProduct))
    .orderBy(...LINE_ORDER)
    .all()
}
