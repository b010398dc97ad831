/*
 * Changes stock through the catalog's own functions and reads the outcome straight from the tables
 * with SQL. Each change runs in one transaction, in which `changeStock` gets the movement and a
 * callback for the batches. The readings put several records of the same stock side by side, so
 * that a test can compare them.
 */
import { sql } from 'drizzle-orm'
import { changeStock, consumeForSaleTx, restoreFromReturnTx } from '#main/catalog/index.ts'
import type { Db } from '#main/runtime/index.ts'

/** Sells as the till does: never refused, even beyond the stock. */
export const sell = (db: Db, productId: string, quantity: number) =>
  db.transaction(tx =>
    changeStock(tx, { productId, type: 'sale', quantityDelta: -quantity, actorUserId: null }, () =>
      consumeForSaleTx(tx, productId, quantity),
    ),
  )

/**
 * The mirror of `sell`: the delta is positive, and the callback restores stock instead of
 * consuming it.
 */
export const takeBack = (db: Db, productId: string, quantity: number) =>
  db.transaction(tx =>
    changeStock(tx, { productId, type: 'sale_return', quantityDelta: quantity, actorUserId: null }, () =>
      restoreFromReturnTx(tx, productId, quantity),
    ),
  )

/** The stock events in the outbox, each with the balance that it left. */
export const stockEvents = (db: Db): string[] =>
  db
    .all<{ text: string }>(sql`
      SELECT "operation" || ' ' || ("payloadJson" ->> 'quantityOnHand') AS "text" FROM "SyncEvent"
      WHERE "entityType" = 'stock' ORDER BY "seq"`)
    .map(({ text }) => text)

export interface Standing {
  readonly balance: number
  readonly moved: number
  /**
   * Zero where the product has no cost record, as are `valueCents` and `returnedUnits`.
   */
  readonly costed: number
  readonly valueCents: number
  readonly movedCents: number
  readonly returnedUnits: number
  readonly batches: readonly number[]
}

/** A product's stored balance, batches, movement totals and cost state. */
export function standingOf(db: Db, productId: string): Standing {
  // `total` gives zero for a product without movements, where `sum` would give null. Without a row
  // in `StockBalance` the query finds nothing.
  const { batches, ...standing } = db.get<Omit<Standing, 'batches'> & { batches: string }>(sql`
    SELECT "quantityOnHand" AS "balance", "moved", ifnull("quantity", 0) AS "costed",
      ifnull("valueCents", 0) AS "valueCents", "movedCents", ifnull("returnedUnits", 0) AS "returnedUnits",
      (
        SELECT json_group_array("quantityOnHand" ORDER BY "seq") FROM "ProductBatch"
        WHERE "productId" = ${productId} AND "quantityOnHand" > 0
      ) AS "batches"
    FROM "StockBalance" LEFT JOIN "ProductCostState" USING ("productId"), (
      SELECT total("quantityDelta") AS "moved", total("valueCents") AS "movedCents" FROM "InventoryMovement"
      WHERE "productId" = ${productId}
    )
    WHERE "productId" = ${productId}`)
  // SQLite hands the list over as JSON text, lowest `seq` first; without filled batches it is an
  // empty array.
  return { ...standing, batches: JSON.parse(batches) }
}
