/*
 * Checks one batch of a menu and merges it into what earlier batches left. The schemas refuse
 * unknown keys, and every check comes before the first assignment, so a refused batch changes
 * nothing. Categories are replaced as a whole by each batch, while products gather by id, which
 * lets a long menu come in parts.
 */
import { z } from 'zod'
import type { Fields } from './order-book.ts'
import { check } from './platform-call.ts'

const MAX_PRODUCTS = 60
const MAX_BATCH_LENGTH = 12 * 1024 * 1024

const categorySchema = z.strictObject({ name: z.string().min(1), sort_order: z.int().min(1) })
const productSchema = z.strictObject({
  id: z.string().min(1),
  category_name: z.string().min(1),
  name: z.string().min(1),
  description: z.string().min(1).optional(),
  price: z.number().min(0),
  image_url: z.string().startsWith('data:').optional(),
  is_available: z.boolean(),
  sku: z.string().min(1).optional(),
})
const batchSchema = z.strictObject({
  categories: z.array(categorySchema),
  products: z.array(productSchema).max(MAX_PRODUCTS),
})
export type MenuProduct = z.infer<typeof productSchema>

/** The published menu of a site. It arrives in batches. */
export class SiteMenu {
  categories: readonly z.infer<typeof categorySchema>[] = []
  readonly #products = new Map<string, MenuProduct>()

  get products(): readonly MenuProduct[] {
    return [...this.#products.values()]
  }

  /** Returns a warning for each photo that is none. */
  take(batch: Fields): readonly string[] {
    const { success, data } = batchSchema.safeParse(batch)
    check(success, 'INVALID_MENU')
    const { categories, products } = data
    const length = products.reduce((sum, product) => sum + JSON.stringify(product).length, 0)
    // One product passes at any length, as it can't be split further. Two products of 7 Mi
    // characters each make 14 Mi, over the 12 Mi limit, and are refused with 413. Categories don't
    // count.
    check(products.length <= 1 || length <= MAX_BATCH_LENGTH, 'BATCH_TOO_LARGE', 413)
    const names = new Set(categories.map(({ name }) => name))
    check(
      products.every(product => names.has(product.category_name)),
      'UNKNOWN_CATEGORY',
    )
    this.categories = categories
    // A known id gets its new value but keeps its place in the map.
    for (const product of products) this.#products.set(product.id, product)
    return products
      .filter(({ image_url: photo }) => photo && !/^data:image\/(png|jpeg|webp);base64,/.test(photo))
      .map(({ id }) => id)
  }
}
