/*
 * Loads the sale items, the reference lists and the system VAT rate for the menu page, and follows
 * each write with a reload of the items. The permissions come first, because they decide which
 * lists are requested. A failed save or delete rejects to its caller, while the export runs
 * through its own `useAction`, whose error a reload of the items clears.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useSystemVatBps } from '#renderer/catalog/use-system-vat-bps.ts'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { useDemoMenu } from '../demo/use-demo-menu.ts'
import { useProductPages } from '../use-product-pages.ts'
import type { MenuItemRequest } from './menu-item-request.ts'

export type Menu = ReturnType<typeof useMenu>

/** What the menu page has loaded and can do; it outlives a change of tab. */
export function useMenu(actor: AuthenticatedUser) {
  const { may } = usePermissions(actor)
  const items = useProductPages({ itemKind: 'sale', pageSize: 60, pauseMs: 250 })
  const mayReadCategories = may('categories.read')
  const mayReadUnits = may('units.read')
  const references = useRequest(async () => {
    // A list that the actor may not read is not requested at all: one rejected call would fail
    // `Promise.all` and lose the other list with it. A skipped list arrives as `undefined` and
    // becomes an empty array in the returned `categories` or `units`.
    const [categories, units] = await Promise.all([
      mayReadCategories ? ipcClient.categories.list({ status: 'active' }) : undefined,
      mayReadUnits ? ipcClient.units.list({ status: 'all' }) : undefined,
    ])
    return { categories, brands: undefined, units }
  }, [mayReadCategories, mayReadUnits])
  const systemRateBps = useSystemVatBps(may('settings.read'))
  const exporting = useAction()
  /** After a change. Also clears the message of a failed export. */
  const reloadItems = () => {
    exporting.clearError()
    return items.reload()
  }
  const demo = useDemoMenu(async () => {
    await Promise.all([reloadItems(), references.reload()])
  })

  async function saveItem(request: MenuItemRequest): Promise<void> {
    // The presence of the `productId` key decides, not its value: a request with `productId:
    // undefined` would still go to `update`.
    await ('productId' in request ? ipcClient.products.update(request) : ipcClient.products.create(request))
    await reloadItems()
  }
  async function deleteItem({ id }: SafeProductSummary): Promise<void> {
    await ipcClient.products.disable(id)
    await reloadItems()
  }
  return {
    may,
    items,
    references,
    categories: references.value?.categories ?? [],
    units: references.value?.units ?? [],
    systemRateBps,
    demo,
    exporting,
    exportItems: () => exporting.run(() => exportMenu(items.search, items.categoryId)),
    saveItem,
    deleteItem,
  }
}

/** Saves the products of this search and category as a workbook, deleted items and supplies included. */
async function exportMenu(search: string, categoryId: string | null): Promise<void> {
  const query = { search, categoryId, brandId: null, status: 'all', format: 'xlsx' } as const
  const { fileName, mimeType, dataBase64 } = await ipcClient.products.exportProducts(query)
  // Only a leading `products-` is replaced: `products-1.xlsx` becomes `menu-1.xlsx`, and a name
  // that starts otherwise is kept.
  await downloadExport(fileName.replace(/^products-/, 'menu-'), mimeType, dataBase64)
}
