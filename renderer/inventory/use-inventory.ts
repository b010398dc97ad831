/*
 * Gathers the state of the inventory page in one object: the stock filter, the movement page, four
 * requests and the one action through which changes run. Changing the filter or the movement page
 * reloads only the request that depends on it. After a change, callers reload either everything or
 * all but the stocktakes.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { InventoryListQuery } from '#contract/inventory.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { TYPING_PAUSE_MS, useRequest } from '#renderer/ui/use-request.ts'
import { useStocktakes } from './stocktake/use-stocktakes.ts'

/**
 * Derived from the hook, so a member added to its result reaches the components that take the page
 * without a second declaration.
 */
export type InventoryPage = ReturnType<typeof useInventory>
type StockFilter = Pick<InventoryListQuery, 'search' | 'status' | 'page'>

const PAGE_SIZE = 50

/** Loads what the three tabs and the alert figures show, so that switching tabs sends nothing. */
export function useInventory(actor: AuthenticatedUser) {
  const [filter, setFilter] = useState<StockFilter>({ search: '', status: 'all', page: 1 })
  const [movementPage, setMovementPage] = useState(1)
  const [exportNote, setExportNote] = useState<{ readonly tone: 'bad' | 'warn'; readonly text: string }>()
  const changing = useAction()

  // While there is search text, a change waits for the typing pause, so that a request isn't sent
  // for each key. With the search empty, a new status or page loads at once.
  const stock = useRequest(
    () => ipcClient.inventory.list({ ...filter, categoryId: null, pageSize: PAGE_SIZE }),
    [filter.search, filter.status, filter.page],
    filter.search ? TYPING_PAUSE_MS : 0,
  )
  const movements = useRequest(
    () => ipcClient.inventory.listMovements({ page: movementPage, pageSize: PAGE_SIZE }),
    [movementPage],
  )
  const alerts = useRequest(() => ipcClient.inventory.alerts(), [])
  const stocktakes = useStocktakes()
  const requests = [stock, movements, alerts, stocktakes]

  // Clears the messages of the last action first, so they don't stand beside newer data, then
  // reloads side by side and resolves when all are done.
  async function loadOnly(wanted: readonly { reload(): Promise<void> }[]): Promise<void> {
    changing.clearError()
    setExportNote(undefined)
    await Promise.all(wanted.map(({ reload }) => reload()))
  }
  return {
    filter,
    setFilter,
    movementPage,
    setMovementPage,
    exportNote,
    setExportNote,
    stock,
    movements,
    alerts,
    stocktakes,
    changing,
    load: () => loadOnly(requests),
    /** Spares the 10,000 lines of a stocktake, which a stock action doesn't change. */
    loadStock: () => loadOnly([stock, movements, alerts]),
    may: usePermissions(actor).may,
    isLoading: requests.some(({ isBusy }) => isBusy),
    error: changing.error?.message ?? requests.find(({ error }) => error)?.error,
  }
}
