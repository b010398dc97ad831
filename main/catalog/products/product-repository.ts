/*
 * Reads products from the reader it is given, a database or a transaction. The single lookups
 * share one SELECT and differ in their condition. A list takes two steps: the search picks the ids
 * of the page, then the full rows are fetched for those ids. Rows are handed out as SQL returns
 * them, so callers must still map the 0 or 1 flags and the JSON lists.
 */
import { eq, type SQL, sql } from 'drizzle-orm'
import type { ProductListQuery } from '#contract/products.ts'
import { mustExist, prepared, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { products } from '../tables.ts'
import { type ProductRow, SELECT_PRODUCTS } from './product-row.ts'
import { findPage } from './product-search.ts'

const selectProduct = (matches: (value: Slot<string>) => SQL) =>
  preparedSql((value: Slot<string>) => sql<ProductRow>`${SELECT_PRODUCTS} WHERE ${matches(value)}`)

const selectById = selectProduct(id => eq(products.id, id))
const selectBySku = selectProduct(sku => eq(products.sku, sku))
/**
 * For an unknown barcode the subquery is null, and a comparison with null matches no product.
 */
const selectByBarcode = selectProduct(
  barcode => sql`${products.id} = (SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${barcode})`,
)
const selectImage = prepared((db, id: Slot<string>) =>
  db
    .select({ imageMimeType: products.imageMimeType, imageData: products.imageData })
    .from(products)
    .where(eq(products.id, id)),
)

export class ProductRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  findById(id: string): ProductRow | undefined {
    return selectById.get(this.#db, id)
  }

  /** Case-sensitive. */
  findBySku(sku: string): ProductRow | undefined {
    return selectBySku.get(this.#db, sku)
  }

  /** Case-sensitive. */
  findByBarcode(barcode: string): ProductRow | undefined {
    return selectByBarcode.get(this.#db, barcode)
  }

  getImageData(id: string) {
    return selectImage.get(this.#db, id)
  }

  /** One page of them, and how many there are in all. */
  list(query: ProductListQuery): { items: ProductRow[]; total: number } {
    const { ids, total } = findPage(this.#db, query)
    // the costly summary columns are read for these rows only
    const rows = this.#db.all<ProductRow>(
      sql`${SELECT_PRODUCTS} WHERE ${products.id} IN (SELECT "value" FROM json_each(${JSON.stringify(ids)}))`,
    )
    // IN promises no order, so the order of the search is restored here: ids b, a with rows a, b
    // give the items b, a.
    const rowOf = new Map(rows.map(row => [row.id, row]))
    return { items: ids.map(id => mustExist(rowOf.get(id))), total }
  }
}
