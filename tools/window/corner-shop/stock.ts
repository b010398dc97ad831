/*
 * Fills the shop with goods and keeps them in supply. The first step creates suppliers, categories
 * and products, and returns a list that mirrors the stock of each product. Restocking reads that
 * list, buys from each supplier what has run low, and writes the new levels back into the same
 * objects, so callers must pass on this list and not copies of its products.
 */
import { fromCents } from '#common/decimal.ts'
import { nowMs } from '#main/runtime/index.ts'
import { pick, type Random } from '#main/testing/random-numbers.ts'
import { REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import type { Request } from '../../bench/big-shop/people.ts'
import type { ShelfProduct } from '../../bench/big-shop/shelves.ts'
import { AISLES, GOODS } from './goods.ts'

const UNITS_A_DAY = 300

interface StockedProduct extends ShelfProduct {
  readonly supplierId: string
  readonly minStock: number
  readonly fullStock: number
  readonly freshDays: number
}

/** Creates the suppliers and the catalog, with shelves that are full. */
export async function stockCornerShop(request: Request): Promise<StockedProduct[]> {
  const [unit] = await request('units:list', {})
  const supplierIds = new Map<string, string>()
  const categoryIds = new Map<string, string>()
  for (const { name, supplier } of Object.values(AISLES)) {
    categoryIds.set(name, (await request('categories:create', { name })).id)
    // Several aisles can share a supplier, which must be created once only; the category above is
    // still needed for each aisle.
    if (supplierIds.has(supplier)) continue
    const profile = { ...REGISTERED_PROFILE, legalName: supplier, dueDays: 30 }
    supplierIds.set(supplier, (await request('suppliers:create', { name: supplier, profile })).id)
  }
  const products: StockedProduct[] = []
  for (const [rank, { aisle, name, nameAr, price, freshDays }] of GOODS.entries()) {
    const { name: category, supplier, isLocal } = AISLES[aisle]
    // what `pickProduct` makes of the rank
    const soldADay = UNITS_A_DAY * (Math.cbrt((rank + 1) / GOODS.length) - Math.cbrt(rank / GOODS.length))
    // Stock covers two to seven days of expected sales. With 8 goods, rank 0 would sell 300 ×
    // ∛(1/8) = 150 a day, so it is reordered at 300 and filled up to 1050. The shares of all ranks
    // add up to 300.
    const [minStock, fullStock] = [Math.ceil(2 * soldADay), Math.ceil(7 * soldADay)]
    // Rounding removes the error of binary fractions: 1.15 * 100 is slightly below 115. The cost
    // is then 63% of that, 72 cents.
    const priceCents = Math.round(price * 100)
    const costCents = Math.round(priceCents * 0.63)
    const { id } = await request('products:create', {
      sku: `${aisle.slice(0, 3).toUpperCase()}-${100 + rank}`,
      name: isLocal ? nameAr : name,
      nameAr,
      barcodes: [{ barcode: `6281000${String(rank).padStart(6, '0')}`, isPrimary: true }],
      unitId: unit?.id,
      categoryId: categoryIds.get(category),
      purchasePrice: fromCents(costCents),
      sellingPrice: price,
      minStock,
      initialStock: fullStock,
      ...(freshDays > 0 && { trackExpiry: true, expiryDate: dayIn(freshDays) }),
    })
    const supplierId = supplierIds.get(supplier) ?? ''
    // `onHand` starts at the same number as `initialStock` above; the two have to agree, since
    // restocking goes by this list and doesn't ask the application.
    products.push({
      id,
      priceCents,
      costCents,
      supplierId,
      minStock,
      fullStock,
      freshDays,
      expires: freshDays > 0,
      unitsSold: 0,
      onHand: fullStock,
    })
  }
  return products
}

/** Each supplier fills up what has run low; every third delivery waits for its payment. */
export async function buyWhatRanLow(
  request: Request,
  products: readonly StockedProduct[],
  random: Random,
): Promise<void> {
  const low = products.filter(({ onHand, minStock }) => onHand <= minStock)
  for (const [supplierId, goods] of Map.groupBy(low, product => product.supplierId)) {
    // The price moves around the usual cost: a draw of 0 gives 97% of it, a draw of 3 exactly
    // 100%.
    const lines = goods.map(({ id, costCents, freshDays, fullStock, onHand }) => ({
      productId: id,
      quantity: fullStock - onHand,
      unitPrice: fromCents(Math.round((costCents * (97 + random(7))) / 100)),
      vatRecoveryBps: 10_000,
      expiresAt: freshDays > 0 ? dayIn(freshDays) : undefined,
    }))
    // The number holds just the day, so suppliers share it, and a second call on the same day
    // would repeat it for the same supplier.
    const supplierInvoiceNumber = `D-${dayIn(0)}`
    const { purchase } = await request('purchases:complete', { supplierId, supplierInvoiceNumber, lines })
    // A paid delivery is settled in full. A return is drawn only for one that stays unpaid, and
    // takes back one unit of its first line.
    if (random(3) > 0)
      await request('purchases:record-payment', {
        supplierId,
        purchaseId: purchase.id,
        amount: purchase.balanceDue,
        method: pick(random, ['transfer', 'card']),
      })
    else if (random(4) === 0)
      await request('purchases:return', {
        originalPurchaseId: purchase.id,
        lines: [{ productId: lines[0]?.productId, quantity: 1 }],
        reason: 'عبوة تالفة',
      })
    for (const product of goods) Object.assign(product, { onHand: product.fullStock, unitsSold: 0 })
  }
}

/**
 * Adds days of 24 hours to the current time and keeps the UTC date, as `YYYY-MM-DD`.
 */
const dayIn = (days: number): string => new Date(nowMs() + days * 86_400_000).toISOString().slice(0, 10)
