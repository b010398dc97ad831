/*
 * Runs a stocktake from its start to completion or cancellation, each change in one transaction.
 * Starting copies active products into lines; counting stores, beside the count, the stock that
 * the count is compared with; completing books the differences through `correctStock`. Counting,
 * completing and cancelling first pass through `openStocktake`, so a closed session is refused
 * before anything is written. Starting, completing and cancelling also leave a record through
 * `recordStep`, and read their answer after the transaction has ended.
 */
import { setImmediate } from 'node:timers/promises'
import { and, eq, isNull, ne, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import type {
  SafeStocktakeSummary,
  StartStocktakeInput,
  StocktakeListQuery,
  UpdateStocktakeLineInput,
} from '#contract/stocktakes.ts'
import { recordChange } from '#main/access/index.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { products } from '#main/catalog/tables.ts'
import {
  countRows,
  type Db,
  findRow,
  insertRow,
  isoNow,
  keepAnswer,
  newId,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { correctStock } from './correct-stock.ts'
import { lineDifference } from './line-figures.ts'
import { tradedInLast } from './open-counts.ts'
import { findStocktake, findWithoutLines, LINE_ORDER, stocktakeIds } from './stocktake-summaries.ts'
import { stocktakeLines, stocktakeSessions } from './tables.ts'

const MAX_PRODUCTS = 10_000

/** Stocktakes of the whole shop. Stock may move while it is counted. */
export class StocktakeService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  async startStocktake(input: StartStocktakeInput, actor: AuthenticatedUser): Promise<SafeStocktakeSummary> {
    const id = newId()
    const { label } = input
    this.#db.transaction(tx => {
      // Counted in the same transaction as the insert below, so both see the same products. With
      // 10,003 active ones, `lineCount` is 10,000 and `leftOutCount` is 3.
      const active = countRows(tx, products, eq(products.isActive, true))
      const lineCount = Math.min(active, MAX_PRODUCTS)
      const leftOutCount = active - lineCount
      insertRow(tx, stocktakeSessions, { ...input, id, leftOutCount, actorUserId: actor.id })
      // One statement writes up to 10,000 lines. The line id joins the stocktake's id and the
      // product's `seq`, which makes it unique without a new id per line. A product without a
      // balance row is expected at 0.
      tx.run(sql`
        INSERT INTO "StocktakeLine" ("id", "stocktakeId", "productId", "expectedQty")
        SELECT ${id} || '-' || "Product"."seq", ${id}, "Product"."id", ifnull("quantityOnHand", 0)
        FROM "Product" LEFT JOIN "StockBalance" ON "StockBalance"."productId" = "Product"."id"
        WHERE "isActive" = 1 ORDER BY "name" COLLATE NOCASE, "Product"."seq" LIMIT ${MAX_PRODUCTS}`)
      recordStep(tx, actor, 'start', id, { label, lineCount })
    })
    const stocktake = await this.getStocktake(id)
    return { ...stocktake, actor: { id: actor.id, displayName: actor.displayName } }
  }

  updateStocktakeLine(input: UpdateStocktakeLineInput): SafeStocktakeSummary {
    const { stocktakeId, productId, countedQty, countedMsAgo, onlyThisLine } = input
    return this.#db.transaction(tx => {
      openStocktake(tx, stocktakeId, 'updated')
      // Takes back what was traded between the count and its saving. With a balance of 6 now and 2
      // sold since, `traded` is -2 and the count is compared with 6 - (-2) = 8.
      const traded = countedMsAgo ? tradedInLast(tx, productId, countedMsAgo) : 0
      const { balanceWhenCounted } = stocktakeLines
      // A `countedQty` of null confirms the proposed quantity and is written only on a line not
      // yet counted, so it can't wipe out somebody's number. A number replaces an earlier one.
      tx.update(stocktakeLines)
        .set({ countedQty, balanceWhenCounted: balanceOf(tx, productId) - traded })
        .where(
          and(
            eq(stocktakeLines.stocktakeId, stocktakeId),
            eq(stocktakeLines.productId, productId),
            countedQty === null ? isNull(balanceWhenCounted) : undefined,
          ),
        )
        .run()
      const stocktake = findStocktake(tx, stocktakeId, onlyThisLine ? productId : undefined)
      // The update may rightly change no row, so its result can't tell whether the product belongs
      // to this stocktake; the lines read back can.
      if (!stocktake.lines.some(line => line.productId === productId))
        throw notFound(stockMessages.notInStocktake)
      return stocktake
    })
  }

  /** Corrects the stock by each line's count less its `balanceWhenCounted`, in one transaction. */
  completeStocktake(id: string, actor: AuthenticatedUser): Promise<SafeStocktakeSummary> {
    this.#db.transaction(tx => {
      const { label } = openStocktake(tx, id, 'completed')
      const { stocktakeId, productId, balanceWhenCounted } = stocktakeLines
      // `balanceWhenCounted` marks a counted line, not `countedQty`, which stays null when a
      // proposal was confirmed.
      if (countRows(tx, stocktakeLines, and(eq(stocktakeId, id), isNull(balanceWhenCounted))) > 0)
        throw refusal(stockMessages.stocktakeUncounted)
      const differences = tx
        .select({ productId, quantityDelta: sql<number>`${lineDifference}` })
        .from(stocktakeLines)
        .innerJoin(products, eq(products.id, productId))
        .where(and(eq(stocktakeId, id), ne(lineDifference, 0)))
        .orderBy(...LINE_ORDER)
        .all()
      const now = isoNow()
      // close it first, so that `correctOpenCounts` doesn't shift its own lines
      updateRow(tx, stocktakeSessions, id, { status: 'completed', completedAt: now, updatedAt: now })
      // Books the difference and not the count itself, so trade after the count survives: 9
      // counted of 10, then 2 sold, gives 8 - 1 = 7.
      for (const difference of differences)
        correctStock(tx, {
          ...difference,
          type: 'stocktake',
          actorUserId: actor.id,
          notes: `Stocktake ${label}`,
          referenceType: 'StocktakeSession',
          referenceId: id,
        })
      recordStep(tx, actor, 'complete', id, { label })
      keepAnswer(tx, undefined) // it can have 10,000 lines, so a repeated request reads them again
    })
    return this.getStocktake(id)
  }

  cancelStocktake(id: string, actor: AuthenticatedUser): Promise<SafeStocktakeSummary> {
    this.#db.transaction(tx => {
      const { label } = openStocktake(tx, id, 'cancelled')
      // The lines stay as they are, and no completion time is set.
      updateRow(tx, stocktakeSessions, id, { status: 'cancelled' })
      recordStep(tx, actor, 'cancel', id, { label })
    })
    return this.getStocktake(id)
  }

  /** Lets waiting requests go first, so that they don't wait for a change and for the reading of its lines. */
  async getStocktake(id: string): Promise<SafeStocktakeSummary> {
    await setImmediate()
    return findStocktake(this.#db, id)
  }

  async listStocktakes(query: StocktakeListQuery): Promise<SafeStocktakeSummary[]> {
    const stocktakes: SafeStocktakeSummary[] = []
    for (const id of stocktakeIds(this.#db)) {
      // Pausing before each stocktake lets other requests in between, as a single one may bring
      // 10,000 lines.
      await setImmediate()
      stocktakes.push(query?.withoutLines ? findWithoutLines(this.#db, id) : findStocktake(this.#db, id))
    }
    return stocktakes
  }
}

function openStocktake(tx: Tx, id: string, verb: 'updated' | 'completed' | 'cancelled'): { label: string } {
  const stocktake = findRow(tx, stocktakeSessions, id)
  // An unknown id ends here too, because its missing row has no status, and gets the same refusal
  // as a closed stocktake.
  if (stocktake?.status !== 'open') throw refusal(stockMessages.stocktakeClosed, { detail: verb })
  return stocktake
}

const recordStep = (
  tx: Tx,
  actor: AuthenticatedUser,
  verb: 'start' | 'complete' | 'cancel',
  id: string,
  newValue: object,
) =>
  recordChange(tx, {
    actor,
    action: `inventory.stocktake.${verb}`,
    entity: 'StocktakeSession',
    entityId: id,
    newValue,
  })
