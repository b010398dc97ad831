/*
 * Adds the demo menu to the shop: first the missing categories and a unit, then the products one
 * after another. Categories are matched by name and products by SKU, so a run that broke off can
 * simply be repeated. Nothing is rolled back on a failure.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeCategorySummary } from '#contract/catalog.ts'
import { imageFields, type PreparedImage } from '#renderer/catalog/product-image-change.ts'
import { DEMO_MENU_CATEGORIES, DEMO_MENU_ITEMS, type DemoMenuItem } from './demo-menu.ts'

const SKU_PREFIX = 'DEMO-'

interface SeedOptions {
  readonly pictureOf: (item: DemoMenuItem) => Promise<PreparedImage>
  readonly onProgress?: (done: number, total: number) => void
}

/** Adds what is missing of the demo menu, and changes nothing that is there. Stops at the first refusal. */
export async function seedDemoMenu({ pictureOf, onProgress }: SeedOptions) {
  // Disabled categories are asked for as well, or the seed would try to create them again.
  const [categories, units] = await Promise.all([
    ipcClient.categories.list({ status: 'all' }),
    ipcClient.units.list({ status: 'all' }),
  ])
  const categoryIds = await withDemoCategories(categories)
  // Any unit will do, so the first is taken.
  const unit = units[0] ?? (await ipcClient.units.create({ name: 'Serving', symbol: 'srv' }))
  // The search keeps the shop's other products from crowding the demo items out of the page.
  const present = await ipcClient.products.list({ search: SKU_PREFIX, sortBy: 'sku', pageSize: 100 })
  const skus = new Set(present.items.map(({ sku }) => sku))

  let created = 0
  for (const [index, item] of DEMO_MENU_ITEMS.entries()) {
    const sku = SKU_PREFIX + item.key
    if (!skus.has(sku)) {
      await ipcClient.products.create({
        sku,
        name: item.nameEn,
        nameAr: item.name,
        categoryId: categoryIds.get(item.category),
        unitId: unit.id,
        sellingPrice: item.price,
        barcodes: [{ barcode: sku, isPrimary: true }],
        ...imageFields({ status: 'selected', ...(await pictureOf(item)) }),
      })
      created++
    }
    // Skipped items count too, so a full run ends at 12 of 12.
    onProgress?.(index + 1, DEMO_MENU_ITEMS.length)
  }
  return { created, skipped: DEMO_MENU_ITEMS.length - created }
}

/** The category ids by name, after creating the demo categories that are missing. */
async function withDemoCategories(categories: readonly SafeCategorySummary[]): Promise<Map<string, string>> {
  // Names are trimmed, so a stray space doesn't lead to a second category.
  const ids = new Map(categories.map(({ name, id }) => [name.trim(), id]))
  for (const name of DEMO_MENU_CATEGORIES)
    if (!ids.has(name)) ids.set(name, (await ipcClient.categories.create({ name })).id)
  return ids
}
