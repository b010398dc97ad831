import { sql } from 'drizzle-orm'
import { normalizeUnicodeText } from '#common/unicode-text.ts'
import { productIsNamed } from '#main/catalog/index.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import type { PlatformOrderItem } from './platform-order.ts'

interface Found {
  readonly id: string
}
const IS_SOLD = sql`"isActive" = 1 AND "itemKind" <> 'supply'`

const selectById = preparedSql(
  (id: Slot<string>) => sql<Found>`SELECT "id" FROM "Product" WHERE "id" = ${id} AND ${IS_SOLD}`,
)

/** The product that the platform means: by its id, else by its name, in Arabic or not. */
export function findOrderedProduct(
  db: Reader,
  { productId, productName }: Pick<PlatformOrderItem, 'productId' | 'productName'>,
): string | undefined {
  const found =
    (productId && selectById.get(db, productId)) || findByName(db, normalizeUnicodeText(productName))
  return found?.id
}

/** The one that is spelled the same, else the oldest of that name. */
const findByName = (db: Reader, name: string): Found | undefined =>
  db.all<Found>(sql`
    SELECT "id" FROM "Product" WHERE ${productIsNamed(name)} AND ${IS_SOLD}
    ORDER BY "name" = ${name} OR arabic_name("nameAr", "description") IS ${name} DESC, "seq" LIMIT 1`)[0]
