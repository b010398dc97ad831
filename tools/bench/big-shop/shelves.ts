import { fromCents } from '#common/decimal.ts'
import { nowMs } from '#main/runtime/index.ts'
import type { Random } from '#main/testing/random-numbers.ts'
import {
  arabicProductName,
  GOODS,
  MAKERS,
  productBarcode,
  productName,
  productSku,
} from '../sample-products.ts'
import type { Request } from './people.ts'

const MIN_STOCK = 5
const DAY_MS = 86_400_000

export interface ShelfProduct {
  readonly id: string
  readonly priceCents: number
  readonly costCents: number
  readonly expires: boolean
  /** Since the last delivery. */
  unitsSold: number
  /** Without the returns: near enough to know when to order. */
  onHand: number
}

/** Creates the catalog with its opening stock. The products that sell best come first. */
export async function stockShelves(request: Request, count: number, random: Random): Promise<ShelfProduct[]> {
  const [unit] = await request('units:list', {})
  const categories = await Promise.all(GOODS.map(name => request('categories:create', { name })))
  const brands = await Promise.all(MAKERS.map(name => request('brands:create', { name })))
  const shelves: ShelfProduct[] = []
  for (let index = 0; index < count; index++) {
    const priceCents = 25 * (4 + random(200))
    const costCents = Math.round(priceCents * 0.65)
    const onHand = 10 + random(40)
    const expires = index % 7 === 0
    const { id } = await request('products:create', {
      sku: productSku(index),
      name: productName(index),
      nameAr: arabicProductName(index),
      barcodes: [{ barcode: productBarcode(index), isPrimary: true }],
      unitId: unit?.id,
      categoryId: categories[index % categories.length]?.id,
      brandId: brands[(index * 7) % brands.length]?.id,
      purchasePrice: fromCents(costCents),
      sellingPrice: fromCents(priceCents),
      taxCategory: index % 31 === 30 ? 'Z' : 'S',
      minStock: MIN_STOCK,
      initialStock: onHand,
      ...(expires && { trackExpiry: true, expiryDate: expiryDay(random) }),
    })
    shelves.push({ id, priceCents, costCents, expires, unitsSold: 0, onHand })
  }
  return shelves
}

/** Few products make most of the sales, and many hardly sell. */
export function pickProduct(shelves: readonly ShelfProduct[], random: Random): ShelfProduct {
  const rank = Math.floor(shelves.length * (random(1_000_000) / 1_000_000) ** 3)
  return shelves[rank] as ShelfProduct // the factor is below 1
}

/** Receives what has run low, at a cost within a tenth of the usual one. */
export async function restock(
  request: Request,
  shelves: readonly ShelfProduct[],
  random: Random,
): Promise<void> {
  for (const product of shelves.filter(({ onHand }) => onHand <= MIN_STOCK)) {
    const quantity = Math.min(1000, 2 * product.unitsSold) + 12
    await request('inventory:receive', {
      productId: product.id,
      quantity,
      unitCost: fromCents((product.costCents * (90 + random(21))) / 100),
      expiresAt: product.expires ? expiryDay(random) : undefined,
    })
    product.onHand += quantity
    product.unitsSold = 0
  }
}

const expiryDay = (random: Random): string =>
  new Date(nowMs() + (60 + random(600)) * DAY_MS).toISOString().slice(0, 10)
