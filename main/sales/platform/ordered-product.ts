import { sql } from 'drizzle-orm'
import { plainText } from '#common/plain-text.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import type { PlatformOrderItem } from './platform-order.ts'

interface Found {
  readonly id: string
}
const IS_SOLD = sql`"isActive" = 1 AND "itemKind" <> 'supply'`

const selectById = preparedSql(
  (id: Slot<string>) => sql<Found>`SELECT "id" FROM "Product" WHERE "id" = ${id} AND ${IS_SOLD}`,
)
const selectByName = preparedSql(
  (wholeName: Slot<string>) => sql<Found>`
    SELECT "Product"."id" FROM "ProductSearch" CROSS JOIN "Product" USING ("seq")
    WHERE instr("text", ${wholeName}) > 0 AND ${IS_SOLD}
    ORDER BY "seq" LIMIT 1`,
)

/** The product that the platform means: by its id, else the oldest of that name, in Arabic or not. */
export function findOrderedProduct(
  db: Reader,
  { productId, productName }: Pick<PlatformOrderItem, 'productId' | 'productName'>,
): string | undefined {
  const found =
    (productId && selectById.get(db, productId)) || selectByName.get(db, `\n ${plainText(productName)}\n`)
  return found?.id
}
