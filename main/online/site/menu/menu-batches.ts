import { setImmediate } from 'node:timers/promises'
import { eq } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import { products } from '#main/catalog/tables.ts'
import { type Db, jsonInPieces, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { categoryOf, type MenuProduct } from './read-menu.ts'

const MENU_BATCH_PRODUCTS = 60
/** In characters of the products' JSON. */
const MENU_BATCH_LENGTH = 12 * 1024 * 1024

const selectPicture = prepared((db, id: Slot<string>) =>
  db
    .select({ type: products.imageMimeType, data: products.imageData })
    .from(products)
    .where(eq(products.id, id)),
)

/** The JSON of one product, in pieces. */
type ProductJson = readonly Uint8Array[]

/**
 * Cuts the products into batches that the platform takes. An empty menu is one empty batch, and a product that is too
 * long for any travels alone. A batch is written when it is asked for, with a pause before each picture.
 */
export async function* menuBatches(db: Db, menu: readonly MenuProduct[]): AsyncGenerator<ProductJson[]> {
  using reader = db.openBulkReader()
  let batch: ProductJson[] = []
  let length = 0
  for (const product of menu) {
    await setImmediate()
    const json = [...jsonInPieces(platformProduct(reader, product))]
    const ownLength = sumOf(json, piece => piece.length)
    const isFull = batch.length === MENU_BATCH_PRODUCTS || length + ownLength > MENU_BATCH_LENGTH
    if (batch.length > 0 && isFull) {
      yield batch
      batch = []
      length = 0
    }
    batch.push(json.map(piece => Buffer.from(piece)))
    length += ownLength
  }
  if (batch.length > 0 || menu.length === 0) yield batch
}

const platformProduct = (db: Reader, product: MenuProduct) => ({
  id: product.id,
  category_name: categoryOf(product),
  name: product.nameAr?.trim() || product.name.trim() || product.sku,
  description: product.description || undefined,
  price: product.priceCents / 100,
  image_url: product.hasPicture ? pictureOf(db, product.id) : undefined,
  is_available: product.isActive,
  sku: product.sku || undefined,
})

function pictureOf(db: Reader, id: string): string | undefined {
  const { type, data } = selectPicture.get(db, id) ?? {}
  if (!type || !data) return undefined
  return data.startsWith('data:') ? data : `data:${type};base64,${data}`
}
