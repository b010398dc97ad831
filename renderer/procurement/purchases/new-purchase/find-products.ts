import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'

const MAX_FOUND = 20

/** Active goods and supplies, by a part of their name, SKU or barcode. */
export const findProducts = async (search: string): Promise<SafeProductSummary[]> =>
  (await ipcClient.products.list({ search, status: 'active', pageSize: MAX_FOUND })).items
