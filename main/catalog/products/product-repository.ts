import { type SQL, sql } from 'drizzle-orm'
import type { ProductListQuery } from '#contract/products.ts'
import type { Reader } from '#main/runtime/index.ts'
import { type ProductRow, SELECT_PRODUCTS } from './product-row.ts'
import { selectCount, selectPage } from './product-search.ts'

interface StoredImage {
  readonly id: string
  readonly imageMimeType: string | null
  /** Base64. */
  readonly imageData: string | null
}

export class ProductRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  findById(id: string): ProductRow | undefined {
    return this.#find(sql`"Product"."id" = ${id}`)
  }

  /** Letter case counts. */
  findBySku(sku: string): ProductRow | undefined {
    return this.#find(sql`"sku" = ${sku}`)
  }

  /** Letter case counts. */
  findByBarcode(barcode: string): ProductRow | undefined {
    return this.#find(
      sql`"Product"."id" = (SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${barcode})`,
    )
  }

  getImageData(id: string): StoredImage | undefined {
    return this.#db.get<StoredImage | undefined>(
      sql`SELECT "id", "imageMimeType", "imageData" FROM "Product" WHERE "id" = ${id}`,
    )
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
