import { sql } from 'drizzle-orm'
import type { Db, Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'

/** Gives every product the rate, whatever its category; says how many had another. */
export const applyVatToAllProducts = (tx: Tx, rateBps: number): number =>
  Number(tx.run(sql`UPDATE "Product" SET "taxRateBps" = ${rateBps} WHERE "taxRateBps" <> ${rateBps}`).changes)

/** Brings every product to the shop's one rate. */
export const syncProductVat = (db: Db): number =>
  db.transaction(tx => applyVatToAllProducts(tx, uniformVatBps(tx)))
