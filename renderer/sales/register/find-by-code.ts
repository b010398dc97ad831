import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'

/** Finds a product by its barcode, else by its exact SKU: cashiers type the short code of goods without a label. */
export async function findByCode(code: string): Promise<SafeProductSummary | undefined> {
  const scanned = await ipcClient.products.findByBarcode(code)
  if (scanned) return scanned
  const { items } = await ipcClient.products.list({
    search: code,
    status: 'active',
    sortBy: 'sku',
    pageSize: 100,
  })
  return items.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())
}
