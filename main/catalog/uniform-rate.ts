import { ne } from 'drizzle-orm'
import type { Db, Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { products } from './tables.ts'

/** Sets the rate on every product, whatever its tax category; returns how many changed. */
export const applyVatToAllProducts = (tx: Tx, rateBps: number): number =>
  Number(
    tx
      .update(products)
      // a rate change doesn't count as an edit, so `updatedAt` stays
      .set({ taxRateBps: rateBps, updatedAt: products.updatedAt })
      .where(ne(products.taxRateBps, rateBps))
      .run().changes,
  )

/** Brings every product to the shop's one rate. */
export const syncProductVat = (db: Db): number =>
  db.transaction(tx => applyVatToAllProducts(tx, uniformVatBps(tx)))
