import { eq, type SQL, sql } from 'drizzle-orm'
import type { ProductListQuery } from '#contract/products.ts'
import { prepared, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { products } from '../tables.ts'
import { type ProductRow, SELECT_PRODUCTS } from './product-row.ts'
import { selectCount, selectPage } from './product-search.ts'

const selectProduct = (matches: (value: Slot<string>) => SQL) =>
  preparedSql((value: Slot<string>) => sql<ProductRow>`${SELECT_PRODUCTS} WHERE ${matches(value)}`)

const selectById = selectProduct(id => eq(products.id, id))
const selectBySku = selectProduct(sku => eq(products.sku, sku))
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
    const items = this.#db.all<ProductRow>(selectPage(query))
    const { page, pageSize } = query
    // a page that isn't full is the last one, so the matches needn't be counted
    const isLast = items.length < pageSize && (items.length > 0 || page === 1)
    const total = isLast
      ? (page - 1) * pageSize + items.length
      : this.#db.get<{ total: number }>(selectCount(query)).total
    return { items, total }
  }
}
