import { and, eq, inArray, ne, type SQL, sql } from 'drizzle-orm'
import { productBarcodes, products } from '#main/catalog/tables.ts'
import { contains, type Db } from '#main/runtime/index.ts'
import type { PosSyncProduct } from '../shop-views.ts'
import { BY_NAME, readProducts } from './read-products.ts'

const LISTED = 200

const FILTERS: ReadonlyMap<string, (product: PosSyncProduct) => boolean> = new Map([
  ['low', ({ quantityOnHand, minStock }) => quantityOnHand > 0 && quantityOnHand <= minStock],
  ['out', ({ quantityOnHand }) => quantityOnHand <= 0],
  ['expiring', ({ nearestExpiry }) => nearestExpiry !== undefined],
  ['expired', ({ expiredQty }) => expiredQty > 0],
  ['damaged', ({ damagedQty }) => damagedQty > 0],
])

/** The active products that are for sale. The filter chooses among the first 200 that the search finds. */
export async function fetchProducts(db: Db, filter: string, search: string): Promise<PosSyncProduct[]> {
  const isForSale = and(eq(products.isActive, true), ne(products.itemKind, 'supply'))
  const listed = db
    .select({ seq: products.seq })
    .from(products)
    .where(search ? and(isForSale, isFound(search)) : isForSale)
    .orderBy(BY_NAME)
    .limit(LISTED)
  const found = await readProducts(db, inArray(products.seq, listed))
  return found.filter(FILTERS.get(filter) ?? (() => true))
}

// each text is looked for in its own index, which is much smaller than the table of products
const isFound = (search: string): SQL => sql`${products.seq} IN (
  SELECT ${products.seq} FROM ${products} WHERE ${contains(products.name, search)}
  UNION ALL
  SELECT ${products.seq} FROM ${products} WHERE ${contains(products.sku, search)}
  UNION ALL
  SELECT ${products.seq} FROM ${productBarcodes} JOIN ${products} ON ${products.id} = ${productBarcodes.productId}
  WHERE ${contains(productBarcodes.barcode, search)})`

/** Also one that is disabled, or only used up in the shop. */
export async function fetchProduct(db: Db, id: string): Promise<PosSyncProduct | null> {
  const [product] = await readProducts(db, eq(products.id, id))
  return product ?? null
}
