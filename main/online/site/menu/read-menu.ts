import { and, asc, eq, ne, notInArray, sql } from 'drizzle-orm'
import { ONLINE_ONLY_SKUS } from '#common/online-only.ts'
import { categories, products } from '#main/catalog/tables.ts'
import type { Db } from '#main/runtime/index.ts'

const NO_CATEGORY = 'عام'

/** In the platform's words. */
interface MenuCategory {
  readonly name: string
  readonly sort_order: number
}

/** Its picture is read when it is sent: all of them together could be hundreds of megabytes. */
export type MenuProduct = Awaited<ReturnType<typeof selectProducts>>[number]

interface Menu {
  readonly categories: readonly MenuCategory[]
  readonly products: readonly MenuProduct[]
}

const selectProducts = async (db: Db) => {
  const [rows] = await db.readApart(
    db
      .select({
        id: products.id,
        name: products.name,
        nameAr: products.nameAr,
        sku: products.sku,
        description: products.description,
        category: categories.name,
        priceCents: products.sellingPriceCents,
        isActive: products.isActive,
        hasPicture: sql`${products.imageMimeType} IS NOT NULL`.mapWith(Boolean),
      })
      .from(products)
      .leftJoin(categories, eq(categories.id, products.categoryId))
      .where(and(ne(products.itemKind, 'supply'), notInArray(products.sku, [...ONLINE_ONLY_SKUS])))
      .orderBy(asc(products.name)),
  )
  return rows
}

export const categoryOf = ({ category }: MenuProduct): string => category?.trim() || NO_CATEGORY

/** Everything that the shop sells; what it has stopped selling is on the menu as unavailable. */
export async function readMenu(db: Db): Promise<Menu> {
  const sold = await selectProducts(db)
  const names = new Set(sold.map(categoryOf))
  return { categories: Array.from(names, (name, index) => ({ name, sort_order: index + 1 })), products: sold }
}
