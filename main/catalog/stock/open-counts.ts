import { sql } from 'drizzle-orm'
import type { Tx } from '#main/runtime/index.ts'

/**
 * A correction changes the books and not the shelf: counts that are still open are compared with the corrected
 * balance, or they would find the same difference a second time.
 */
export const correctOpenCounts = (tx: Tx, productId: string, quantityDelta: number) =>
  tx.run(sql`
    UPDATE "StocktakeLine" SET "balanceWhenCounted" = "balanceWhenCounted" + ${quantityDelta}
    WHERE "productId" = ${productId} AND "stocktakeId" IN (
      SELECT "id" FROM "StocktakeSession" WHERE "status" = 'open'
    )`)
