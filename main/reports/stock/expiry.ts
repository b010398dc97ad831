/*
 * Reads batches joined to their products in one query and returns the rows as they come, without a
 * date limit.
 */
import { and, eq, gt, isNotNull, sql } from 'drizzle-orm'
import type { ExpiryReport } from '#contract/stock-reports.ts'
import { productBatches } from '#main/catalog/stock/tables.ts'
import { products } from '#main/catalog/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import { reportedProduct } from './reported-product.ts'

/** The dated batches that are left, whatever their condition: what has expired comes first. */
export async function expiry(db: Db): Promise<ExpiryReport> {
  const { seq, id, productId, quantityOnHand, expiresAt } = productBatches
  // The filter drops batches without a date, which is why `expiresAt` can be typed as a plain
  // string. Batches that expire at the same moment keep the order of `seq`.
  const [rows] = await db.readApart(
    db
      .select({
        ...reportedProduct,
        batchId: id,
        expiresAt: sql<string>`${expiresAt}`,
        quantity: quantityOnHand,
      })
      .from(productBatches)
      .innerJoin(products, eq(products.id, productId))
      .where(and(gt(quantityOnHand, 0), isNotNull(expiresAt)))
      .orderBy(expiresAt, seq),
  )
  return { rows }
}
