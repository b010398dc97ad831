/*
 * Generates a catalog in which everything about a product follows from its index. Names, codes,
 * prices and stock are therefore the same on each run, and other benchmarks can work out a barcode
 * with `productBarcode` without asking the database. `seedProducts` writes the products, their
 * opening stock and the costs in one transaction.
 */
import { sql } from 'drizzle-orm'
import { insertProduct, NEW_PRODUCT } from '#main/catalog/products/write-product.ts'
import { changeBalance } from '#main/catalog/stock/balance.ts'
import { syncInventoryCostsTx } from '#main/catalog/stock/cost-walk.ts'
import type { Db } from '#main/runtime/index.ts'

export const MAKERS =
  'Amber Breeze Crescent Dunes Ebony Falcon Golden Harbour Ivory Jasmine Keystone Lotus Mirage Nutmeg Oasis Prairie Quartz Riverside Saffron Tundra Umber Valley Willow Yarrow Zephyr'.split(
    ' ',
  )
export const GOODS =
  'Milk Yoghurt Cheese Bread Rice Sugar Coffee Tea Dates Honey Juice Water Flour Lentils Chicken Tuna Tomatoes Soap Tissues Detergent'.split(
    ' ',
  )
/**
 * In the same order as GOODS, because both names of a product pick their word by the same index.
 */
const ARABIC_GOODS =
  'حليب زبادي جبن خبز أرز سكر قهوة شاي تمر عسل عصير ماء طحين عدس دجاج تونة طماطم صابون مناديل منظف'.split(' ')

/**
 * 7 shares no factor with the 25 makers, so the steps reach all of them. Index 3 gives "Valley
 * Bread 3"; the pairs repeat after 100, and the number keeps the names distinct.
 */
export const productName = (index: number): string =>
  `${MAKERS[(index * 7) % MAKERS.length]} ${GOODS[index % GOODS.length]} ${index}`

export const arabicProductName = (index: number): string =>
  `${ARABIC_GOODS[index % ARABIC_GOODS.length]} ${index}`
export const productSku = (index: number): string => `SKU-${String(index).padStart(6, '0')}`
/**
 * Thirteen digits as long as the index has at most nine.
 */
export const productBarcode = (index: number): string => `6291${String(index).padStart(9, '0')}`

/** Inserts `count` products and returns their barcodes. */
export function seedProducts(db: Db, count: number): string[] {
  // Needs at least one unit in the database already.
  const { unitId } = db.get<{ unitId: string }>(sql`SELECT "id" AS "unitId" FROM "Unit" LIMIT 1`)
  return db.transaction(tx => {
    const barcodes = Array.from({ length: count }, (_, index) => {
      const barcode = productBarcode(index)
      const product = {
        ...NEW_PRODUCT,
        sku: productSku(index),
        name: productName(index),
        nameAr: arabicProductName(index),
        unitId,
        purchasePriceCents: 100 + (index % 900),
        hasPurchasePrice: true,
        sellingPriceCents: 200 + (index % 1900),
        taxRateBps: 1500,
        minStock: 5,
      }
      const id = insertProduct(tx, product, [{ barcode, isPrimary: true }])
      // Stock runs from 0 to 49 and starts again, so some products are sold out or below their
      // minimum of 5.
      changeBalance(tx, id, index % 50)
      return barcode
    })
    // value the stock now, as a real shop's already would be
    syncInventoryCostsTx(tx)
    return barcodes
  })
}
