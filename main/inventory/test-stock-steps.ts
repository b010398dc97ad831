import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { nowMs } from '#main/runtime/index.ts'
import { pick, type Random } from '#main/testing/random-numbers.ts'
import { returnGoods, sell } from '#main/testing/test-sale.ts'
import type { openTestShop } from '#main/testing/test-shop.ts'

export const MAX_COST_CENTS = 999
export const MAX_UNITS = 12
const DAY_MS = 86_400_000

export type Step = [name: string, step: (productId: string) => unknown]

/** None, or a few days from now, also past ones. */
export const randomExpiry = (random: Random): string | undefined =>
  random(2) ? new Date(nowMs() + (random(9) - 3) * DAY_MS).toISOString() : undefined

/** Every kind of stock change but buying, with random quantities, costs and dates. */
export function stockSteps(
  shop: Awaited<ReturnType<typeof openTestShop>>,
  products: readonly string[],
  random: Random,
): Step[] {
  const { request } = shop
  const quantity = () => 1 + random(MAX_UNITS)
  const counted = () => random(MAX_UNITS)
  const cents = () => random(MAX_COST_CENTS + 1)

  const sales: SafeSaleSummary[] = []
  /** Every other sale has a second line, which may be of the same product. */
  async function sellAtTill(productId: string) {
    const sold = random(2) ? [productId] : [productId, pick(random, products)]
    const cart = sold.map(id => ({ productId: id, quantity: quantity(), unitPrice: cents() / 100 }))
    sales.push(await sell(shop, cart))
  }
  /** From one of the last sales, so that it may ask for more than is left of it. */
  function takeBack() {
    if (sales.length === 0) return
    const sale = pick(random, sales.slice(-3))
    return returnGoods(
      shop,
      sale,
      Object.fromEntries(sale.lines.map(line => [line.productId, 1 + random(3)])),
    )
  }

  function receive(productId: string) {
    const unitCost = random(3) ? cents() / 100 : undefined
    const arrival = { quantity: quantity(), unitCost, expiresAt: randomExpiry(random) }
    return request('inventory:receive', { productId, ...arrival })
  }
  const writeOff = (productId: string) =>
    request('inventory:write-off', { productId, quantity: quantity(), type: random(2) ? 'damage' : 'expiry' })
  async function importStock(productId: string) {
    const { sku } = await request('products:get', productId)
    const purchasePrice = String(cents() / 100)
    // the same price twice means that the purchase price isn't known
    const sellingPrice = random(2) ? purchasePrice : '10'
    const prices = { purchasePrice, sellingPrice }
    const row = { ...prices, sku, name: 'Tea', unit: 'pc', initialStock: String(quantity()) }
    await request('products:import-execute', { rows: [row], duplicateSkuMode: 'update' })
  }

  let stocktakeId: string | undefined
  async function count() {
    stocktakeId = (await request('inventory:stocktake:start', { label: 'Count' })).id
    for (const productId of products)
      await request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty: counted() })
  }

  return [
    ['sell', sellAtTill],
    ['sell', sellAtTill],
    ['take back', takeBack],
    ['receive', receive],
    ['issue', productId => request('inventory:issue', { productId, quantity: quantity() })],
    ['adjust', productId => request('inventory:adjust', { productId, quantity: counted() })],
    ['write off', writeOff],
    ['import', importStock],
    ['count', count],
    // other things have happened since
    ['complete the last count', () => stocktakeId && request('inventory:stocktake:complete', stocktakeId)],
  ]
}
