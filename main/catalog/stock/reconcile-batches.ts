/*
 * Lowers batch quantities where a product's batches together hold more than its stock balance. One
 * grouped query finds the excess of each such product, and that many units are then taken from its
 * batches. A settings row written in the same transaction makes later calls return 0.
 */
import { sql } from 'drizzle-orm'
import { type Db, isoNow, SettingsRepository } from '#main/runtime/index.ts'
import { fefoOrder } from './batch.ts'
import { batchesInStock, takeFrom } from './batches.ts'

const RECONCILE_KEY = 'inventory.batchReconcile.v1'

/** Trims batches that exceed the balance, once per database; returns the units trimmed. */
export function reconcileBatchesOnce(db: Db): number {
  const settings = new SettingsRepository(db)
  if (settings.get(RECONCILE_KEY) !== undefined) return 0
  return db.transaction(tx => {
    // A missing or negative balance counts as 0: batches of 5 and 3 against a balance of -2 have
    // an excess of 8.
    const overfull = tx.all<{ productId: string; excess: number }>(sql`
      SELECT "batch"."productId", sum("batch"."quantityOnHand") - max(0, ifnull("balance"."quantityOnHand", 0)) AS "excess"
      FROM "ProductBatch" AS "batch" LEFT JOIN "StockBalance" AS "balance" USING ("productId")
      WHERE "batch"."quantityOnHand" > 0 GROUP BY "batch"."productId" HAVING "excess" > 0`)
    let trimmed = 0
    for (const { productId, excess } of overfull) {
      const batches = batchesInStock(tx, productId)
      const sellable = batches.filter(({ condition }) => condition !== 'damaged')
      const damaged = batches.filter(({ condition }) => condition === 'damaged')
      takeFrom(tx, [...fefoOrder(sellable), ...fefoOrder(damaged)], excess)
      trimmed += excess
    }
    settings.set(tx, RECONCILE_KEY, JSON.stringify({ at: isoNow(), trimmed }))
    return trimmed
  })
}
