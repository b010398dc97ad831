import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import type {
  SafeStocktakeSummary,
  StartStocktakeInput,
  UpdateStocktakeLineInput,
} from '#contract/stocktakes.ts'
import { recordChange } from '#main/access/index.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { type Db, isoNow, newId, type Tx } from '#main/runtime/index.ts'
import { correctStock } from './correct-stock.ts'
import { findStocktake, listStocktakes } from './stocktake-summaries.ts'

const MOST_PRODUCTS = 10_000

/** Counts of the whole shop. Stock may move while it is counted. */
export class StocktakeService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  startStocktake({ label, notes }: StartStocktakeInput, actor: AuthenticatedUser): SafeStocktakeSummary {
    return this.#db.transaction(tx => {
      const id = newId()
      const now = isoNow()
      tx.run(sql`
        INSERT INTO "StocktakeSession" ("id", "label", "status", "notes", "actorUserId", "createdAt", "updatedAt")
        VALUES (${id}, ${label}, 'open', ${notes ?? null}, ${actor.id}, ${now}, ${now})`)
      tx.run(sql`
        INSERT INTO "StocktakeLine" ("id", "stocktakeId", "productId", "expectedQty")
        SELECT ${id} || '-' || "Product"."seq", ${id}, "Product"."id", ifnull("quantityOnHand", 0)
        FROM "Product" LEFT JOIN "StockBalance" ON "StockBalance"."productId" = "Product"."id"
        WHERE "isActive" = 1 ORDER BY "name" COLLATE NOCASE, "Product"."seq" LIMIT ${MOST_PRODUCTS}`)
      const stocktake = findStocktake(tx, id)
      recordStep(tx, actor, 'start', id, { label, lineCount: stocktake.lineCount })
      return { ...stocktake, actor: { id: actor.id, displayName: actor.displayName } }
    })
  }

  updateStocktakeLine({
    stocktakeId,
    productId,
    countedQty,
  }: UpdateStocktakeLineInput): SafeStocktakeSummary {
    return this.#db.transaction(tx => {
      openStocktake(tx, stocktakeId, 'updated')
      const { changes } = tx.run(sql`
        UPDATE "StocktakeLine"
        SET "countedQty" = ${countedQty}, "balanceWhenCounted" = ${balanceOf(tx, productId)}
        WHERE "stocktakeId" = ${stocktakeId} AND "productId" = ${productId}`)
      if (changes === 0) throw notFound('Product is not part of this stocktake.')
      return findStocktake(tx, stocktakeId)
    })
  }

  /** Corrects the stock by what each count found too much or too little at its moment: all of it, or nothing. */
  completeStocktake(id: string, actor: AuthenticatedUser): SafeStocktakeSummary {
    return this.#db.transaction(tx => {
      const { label } = openStocktake(tx, id, 'completed')
      if (tx.get(sql`SELECT 1 FROM "StocktakeLine" WHERE "stocktakeId" = ${id} AND "countedQty" IS NULL`))
        throw refusal('All stocktake lines must be counted before completion.')
      const differences = tx.all<{ productId: string; quantityDelta: number }>(sql`
        SELECT "productId", "countedQty" - "balanceWhenCounted" AS "quantityDelta"
        FROM "StocktakeLine" AS "line" JOIN "Product" ON "Product"."id" = "productId"
        WHERE "stocktakeId" = ${id} AND "quantityDelta" <> 0
        ORDER BY "name" COLLATE NOCASE, "line"."seq"`)
      const now = isoNow()
      // no longer open: the corrections are those of its own lines
      tx.run(sql`
        UPDATE "StocktakeSession" SET "status" = 'completed', "completedAt" = ${now}, "updatedAt" = ${now}
        WHERE "id" = ${id}`)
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
      return findStocktake(tx, id)
    })
  }

  cancelStocktake(id: string, actor: AuthenticatedUser): SafeStocktakeSummary {
    return this.#db.transaction(tx => {
      const { label } = openStocktake(tx, id, 'cancelled')
      tx.run(sql`
        UPDATE "StocktakeSession" SET "status" = 'cancelled', "updatedAt" = ${isoNow()} WHERE "id" = ${id}`)
      recordStep(tx, actor, 'cancel', id, { label })
      return findStocktake(tx, id)
    })
  }

  getStocktake(id: string): SafeStocktakeSummary {
    return findStocktake(this.#db, id)
  }

  listStocktakes(): SafeStocktakeSummary[] {
    return listStocktakes(this.#db)
  }
}

function openStocktake(tx: Tx, id: string, verb: 'updated' | 'completed' | 'cancelled'): { label: string } {
  const open = tx.get<{ label: string } | undefined>(
    sql`SELECT "label" FROM "StocktakeSession" WHERE "id" = ${id} AND "status" = 'open'`,
  )
  if (!open) throw refusal(`Only open stocktakes can be ${verb}.`)
  return open
}

const recordStep = (tx: Tx, actor: AuthenticatedUser, verb: string, id: string, newValue: object) =>
  recordChange(tx, {
    actor,
    action: `inventory.stocktake.${verb}`,
    entity: 'StocktakeSession',
    entityId: id,
    newValue,
  })
