import { ne } from 'drizzle-orm'
import type { Db, Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { products } from './tables.ts'

/** Gives every product the rate, whatever its category; says how many had another. */
export const applyVatToAllProducts = (tx: Tx, rateBps: number): number =>
  Number(
    tx
      .update(products)
      // a new rate is no edit of the product
      .set({ taxRateBps: rateBps, updatedAt: products.updatedAt })
      .where(ne(products.taxRateBps, rateBps))
      .run().changes,
  )

/** Brings every product to the shop's one rate. */
export const syncProductVat = (db: Db): number =>
  db.transaction(tx => applyVatToAllProducts(tx, uniformVatBps(tx)))
