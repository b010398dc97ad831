import { sql } from 'drizzle-orm'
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
  (lower: Slot<string>, upper: Slot<string>) => sql<Found>`
    SELECT "id" FROM "Product"
    WHERE ("plainName" IN (${lower}, ${upper}) OR "plainNameAr" IN (${lower}, ${upper})) AND ${IS_SOLD}
    ORDER BY "seq" LIMIT 1`,
)

/** The product that the platform means: by its id, else the oldest of that name, in Arabic or not. */
export function findOrderedProduct(
  db: Reader,
  { productId, productName }: Pick<PlatformOrderItem, 'productId' | 'productName'>,
): string | undefined {
  const name = plainName(productName)
  const found =
    (productId && selectById.get(db, productId)) ||
    // SQLite ignores the case of the letters a to z alone
    selectByName.get(db, name.toLowerCase(), name.toUpperCase())
  return found?.id
}

/** As "Product" keeps its names for this: without Arabic vowel marks and stretching, and with single blanks. */
const plainName = (name: string): string =>
  name
    .replace(/[\u0640\u064b-\u0652]/g, '')
    .replace(/[\t\n\r \u00a0]+/g, ' ')
    .trim()
