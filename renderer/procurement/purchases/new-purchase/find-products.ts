import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import type { BoughtProduct } from './purchase-draft.ts'

const MAX_FOUND = 20

/** Active goods and supplies, by a part of their name, SKU or barcode, each with the price that a line begins with. */
export async function findProducts(search: string): Promise<(SafeProductSummary & BoughtProduct)[]> {
  const { items } = await ipcClient.products.list({ search, status: 'active', pageSize: MAX_FOUND })
  const prices = await ipcClient.purchases.offeredPrices(items.map(({ id }) => id))
  return items.map(product => ({ ...product, offeredPrice: prices[product.id] ?? 0 }))
}
