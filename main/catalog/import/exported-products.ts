/*
 * Reads the catalog for an export, page by page in the order of SKUs. Each round first looks up
 * the SKU that ends the page, then reads the wanted products up to it and goes on behind it, until
 * no full page is left or the limit is reached.
 */
import { and, eq, gt, sql } from 'drizzle-orm'
import type { ProductExportQuery } from '#contract/product-import.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import type { Reader } from '#main/runtime/index.ts'
import { type ProductRow, SELECT_PRODUCTS } from '../products/product-row.ts'
import { eachContains } from '../products/product-search.ts'
import { mapSafeProduct } from '../products/safe-product.ts'
import { products } from '../tables.ts'

const MAX_PRODUCTS = 100_000
const PAGE_SIZE = 250

/** Yields the products by SKU, in pages that each block the event loop for only a few milliseconds. */
export function* exportedProducts(db: Reader, query: ProductExportQuery): Generator<SafeProductSummary[]> {
  let after: string | undefined = ''
  let left = MAX_PRODUCTS
  while (after !== undefined && left > 0) {
    // a page is a SKU range of the whole catalog, so a filter with few matches doesn't make it slower
    const last = lastOfPage(db, after)
    const page = readPage(db, query, after, last).slice(0, left).map(mapSafeProduct)
    // A page can be empty, if the filters match nothing in its range.
    yield query.lowStockOnly
      ? page.filter(({ quantityOnHand, minStock }) => quantityOnHand <= minStock)
      : page
    // Counted before the low-stock filter, so the products it drops use up the limit too.
    left -= page.length
    after = last
  }
}

/**
 * The 250th SKU after the given one, or undefined if fewer are left: the page then has no upper
 * end and is the last.
 */
const lastOfPage = (db: Reader, after: string): string | undefined =>
  db
    .select({ sku: products.sku })
    .from(products)
    .where(gt(products.sku, after))
    .orderBy(products.sku)
    .limit(1)
    .offset(PAGE_SIZE - 1)
    .get()?.sku

function readPage(
  db: Reader,
  { search, status, categoryId, brandId }: ProductExportQuery,
  after: string,
  last: string | undefined,
): ProductRow[] {
  // `and` leaves out undefined conditions. The lower end is excluded and the upper included, so no
  // SKU falls into two pages.
  const isWanted = and(
    sql`${products.sku} > ${after}`,
    last === undefined ? undefined : sql`${products.sku} <= ${last}`,
    status === 'all' ? undefined : eq(products.isActive, status === 'active'),
    categoryId ? eq(products.categoryId, categoryId) : undefined,
    brandId ? eq(products.brandId, brandId) : undefined,
    search ? eachContains(search) : undefined,
  )
  return db.all<ProductRow>(sql`${SELECT_PRODUCTS} WHERE ${isWanted} ORDER BY "sku"`)
}
