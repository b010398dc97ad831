import { createStore } from 'zustand'
import { ipcClient } from '#bridge/ipc-client.ts'

/** By product id, the stock of what has moved since the page first asked. The tills sell while a stocktake is counted. */
export const stockNow = createStore<ReadonlyMap<string, number>>(() => new Map())

let since: number | undefined

export async function refreshStockNow(): Promise<void> {
  const { last, products } = await ipcClient.inventory.movedStock({ since })
  since = last
  if (products.length === 0) return
  const moved = products.map(({ productId, quantityOnHand }) => [productId, quantityOnHand] as const)
  stockNow.setState(stock => new Map([...stock, ...moved]), true)
}
