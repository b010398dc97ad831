import { sql } from 'drizzle-orm'
import { notFound } from '#contract/domain-error.ts'
import type { Reader } from '#main/runtime/index.ts'

interface ActiveProduct {
  readonly name: string
  readonly purchasePriceCents: number
  readonly trackExpiry: number
}

/** Stock changes only of products that are in use. */
export function activeProduct(
  db: Reader,
  id: string,
  message = 'The requested product was not found.',
): ActiveProduct {
  const product = db.get<ActiveProduct | undefined>(sql`
    SELECT "name", "purchasePriceCents", "trackExpiry" FROM "Product" WHERE "id" = ${id} AND "isActive" = 1`)
  if (!product) throw notFound(message)
  return product
}
