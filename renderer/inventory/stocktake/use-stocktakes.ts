import { useLayoutEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { createCountSheet, linesToCount } from './count-sheet.ts'
import { refreshStockNow } from './stock-now.ts'

const RECENT = 5

/** Outlives the page: a count that fails after the page was left is still there when it is opened again. */
export const countSheet = createCountSheet(async count =>
  linesToCount(await ipcClient.inventory.updateStocktakeLine({ ...count, onlyThisLine: true })),
)

type Stocktakes = Awaited<ReturnType<typeof loadStocktakes>>
export type ActiveStocktake = NonNullable<Stocktakes['active']>

async function loadStocktakes() {
  const savedBefore = countSheet.savedByNow()
  await refreshStockNow() // before the lines are read, so that no movement is missed
  const all = await ipcClient.inventory.listStocktakes({ withoutLines: true })
  const [open, ...olderOpen] = all.filter(({ status }) => status === 'open')
  const active = open && (await ipcClient.inventory.getStocktake(open.id))
  return {
    olderOpen,
    recent: all.slice(0, RECENT),
    active: active && { ...active, lines: linesToCount(active) },
    savedBefore,
  }
}

/** The recent stocktakes, and the newest open one with its lines. */
export function useStocktakes() {
  const request = useRequest(loadStocktakes, [])
  const savedBefore = request.value?.savedBefore
  useLayoutEffect(() => savedBefore && countSheet.forget(savedBefore), [savedBefore])
  return request
}
