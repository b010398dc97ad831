import { sql } from 'drizzle-orm'
import { newId, type Reader, type Tx } from '#main/runtime/index.ts'

// Plain SQL here and in the rest of this folder: a sale comes through once for each of its lines.

/** 0 for a product that never had any stock. */
export const balanceOf = (db: Reader, productId: string): number =>
  db.get<{ quantity: number } | undefined>(
    sql`SELECT "quantityOnHand" AS "quantity" FROM "StockBalance" WHERE "productId" = ${productId}`,
  )?.quantity ?? 0

/** Adds units, or takes them where the change is negative; gives the new balance. */
export const changeBalance = (tx: Tx, productId: string, delta: number): number =>
  tx.get<{ quantity: number }>(sql`
    INSERT INTO "StockBalance" ("id", "productId", "quantityOnHand") VALUES (${newId()}, ${productId}, ${delta})
    ON CONFLICT ("productId") DO UPDATE SET "quantityOnHand" = "quantityOnHand" + excluded."quantityOnHand"
    RETURNING "quantityOnHand" AS "quantity"`).quantity
