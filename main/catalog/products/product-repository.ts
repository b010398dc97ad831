import { eq, type SQL, sql } from 'drizzle-orm'
import type { ProductListQuery } from '#contract/products.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { products } from '../tables.ts'
import { type ProductRow, SELECT_PRODUCTS } from './product-row.ts'
import { selectCount, selectPage } from './product-search.ts'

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
    return this.#find(sql`"Product"."id" = ${id}`)
  }

  /** Case-sensitive. */
  findBySku(sku: string): ProductRow | undefined {
    return this.#find(sql`"sku" = ${sku}`)
  }

  /** Case-sensitive. */
  findByBarcode(barcode: string): ProductRow | undefined {
    return this.#find(
      sql`"Product"."id" = (SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${barcode})`,
    )
  }

  getImageData(id: string) {
    return selectImage.get(this.#db, id)
  }

  /** One page of them, and how many there are in all. */
  list(query: ProductListQuery): { items: ProductRow[]; total: number } {
    const { total } = this.#db.get<{ total: number }>(selectCount(query))
    return { items: this.#db.all<ProductRow>(selectPage(query, total)), total }
  }

  #find(where: SQL): ProductRow | undefined {
    return this.#db.get<ProductRow | undefined>(sql`${SELECT_PRODUCTS} WHERE ${where}`)
  }
}
