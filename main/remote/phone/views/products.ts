/*
 * Lists products or looks one up for the phone: the condition is made here, while readProducts
 * fetches the rows and sets their order.
 */
import { and, eq, inArray, ne } from 'drizzle-orm'
import { productMentions } from '#main/catalog/index.ts'
import { products } from '#main/catalog/tables.ts'
import type { Db } from '#main/runtime/index.ts'
import type { PosSyncProduct } from '../shop-views.ts'
import { BY_NAME, readProducts } from './read-products.ts'

const LISTED = 200

/**
 * A stock of 5 with a minimum of 5 is low, while 0 or less is out, so no product is both.
 */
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
    .where(search ? and(isForSale, productMentions(search)) : isForSale)
    .orderBy(BY_NAME)
    .limit(LISTED)
  // The limited list goes in as a subquery, so the ids need no read of their own.
  const found = await readProducts(db, inArray(products.seq, listed))
  // A filter name that is not in the map keeps every product found.
  return found.filter(FILTERS.get(filter) ?? (() => true))
}

/** Also one that is disabled, or only used up in the shop. */
export async function fetchProduct(db: Db, id: string): Promise<PosSyncProduct | null> {
  const [product] = await readProducts(db, eq(products.id, id))
  return product ?? null
}
