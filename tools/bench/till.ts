import { sql } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { SaleCompleteResult } from '#contract/sales.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import type { BenchShop } from './bench-shop.ts'

/** Enough for every line that a run of the benchmark sells. */
const DELIVERY = 10_000

export interface SoldProduct {
  readonly id: string
  readonly priceCents: number
}

export type Till = Awaited<ReturnType<typeof openTill>>

/** Starts the owner's shift. Each cart is drawn evenly from the whole catalog. */
export async function openTill(shop: BenchShop) {
  await shop.request('shifts:start', { openingCash: 0 })
  const products = shop.db.all<SoldProduct>(
    sql`SELECT "id", "sellingPriceCents" AS "priceCents" FROM "Product" ORDER BY "seq"`,
  )
  const random = randomNumbers(12)
  const nextCart = (lines: number): SoldProduct[] =>
    Array.from({ length: lines }, () => pick(random, products))

  function sell(lines: number): Promise<SaleCompleteResult> {
    const cart = nextCart(lines)
    return shop.request('sales:complete', {
      saleType: 'cash',
      lines: cart.map(({ id, priceCents }) => ({
        productId: id,
        quantity: 1,
        unitPrice: fromCents(priceCents),
      })),
      payments: [{ method: 'cash', amount: fromCents(cart.reduce((sum, line) => sum + line.priceCents, 0)) }],
    })
  }
  return { products, nextCart, sell }
}

/** Puts a batch of each product on the shelf, so that a sale has batches to take from. */
export async function deliver(shop: BenchShop, products: readonly SoldProduct[]): Promise<void> {
  for (const { id } of products)
    await shop.request('inventory:receive', { productId: id, quantity: DELIVERY, unitCost: 1 })
}
