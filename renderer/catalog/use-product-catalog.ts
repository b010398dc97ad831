/*
 * Holds the state behind the product catalog page: the filter, the product list that follows it,
 * and the categories, brands and units used beside it. Changing the filter requests the list again
 * after a typing pause, while the reference lists wait for a change of direction or rights. Lookup
 * and export are actions whose errors share one message with those of the two requests. After a
 * save, both requests are reloaded.
 */
import { useCallback, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { ProductListQuery } from '#contract/products.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { TYPING_PAUSE_MS, useRequest } from '#renderer/ui/use-request.ts'

export type ProductCatalog = ReturnType<typeof useProductCatalog>
type Action = ReturnType<typeof useAction>
export type ProductFilter = Pick<
  ProductListQuery,
  'search' | 'status' | 'brandId' | 'sortBy' | 'sortDirection' | 'page'
>

const OPENING: ProductFilter = {
  search: '',
  status: 'all',
  brandId: null,
  sortBy: 'name',
  sortDirection: 'asc',
  page: 1,
}

/** Loads the filtered products with categories, brands and units; `save` sends an update. */
export function useProductCatalog(actor: AuthenticatedUser) {
  const direction = useDirection()
  const [filter, setFilter] = useState(OPENING)
  // Merges into the latest filter, so two changes in a row don't undo each other. The empty
  // dependency list keeps the function the same between renders, which the toolbar's memoized
  // brand filter relies on.
  const change = useCallback(
    (part: Partial<ProductFilter>) => setFilter(filter => ({ ...filter, ...part })),
    [],
  )
  const lookup = useAction({ mayOverlap: true })
  const exporting = useAction()
  const clearErrors = () => {
    lookup.clearError()
    exporting.clearError()
  }
  /** The page shows one error at a time, so each action first clears the others. */
  const clearingErrors = (action: Action): Action => ({
    ...action,
    run(work) {
      clearErrors()
      return action.run(work)
    },
  })

  const { may, demand } = usePermissions(actor)
  const mayReadCategories = may('categories.read')
  const mayReadBrands = may('brands.read')
  const mayReadUnits = may('units.read')

  const { search, status, brandId, sortBy, sortDirection, page } = filter
  const list = useRequest(
    () => {
      // A new list also takes away the message of an earlier lookup or export, which would
      // otherwise hide an error of the list itself.
      clearErrors()
      return ipcClient.products.list({ ...filter, categoryId: null, pageSize: 50 })
    },
    [search, status, brandId ?? undefined, sortBy, sortDirection, page, direction],
    TYPING_PAUSE_MS,
  )
  // a separate request, not repeated per keystroke: their counts scan all products
  const references = useRequest(async () => {
    // A list that the user may not read is not requested and stays undefined, which differs from
    // an empty one: the toolbar then has no brand filter at all. If one of the requests fails, all
    // three count as failed.
    const [categories, brands, units] = await Promise.all([
      mayReadCategories ? ipcClient.categories.list({}) : undefined,
      mayReadBrands ? ipcClient.brands.list({}) : undefined,
      mayReadUnits ? ipcClient.units.list({}) : undefined,
    ])
    return { categories, brands, units }
  }, [direction, mayReadCategories, mayReadBrands, mayReadUnits])

  const load = async () => {
    await Promise.all([list.reload(), references.reload()])
  }
  /** Checks the permission, sends the request, and resolves once the lists have reloaded. */
  const save = async (permission: PermissionKey, send: () => Promise<unknown>) => {
    // The order matters: a throw here keeps the request from being sent, and a failed request
    // skips the reload and reaches the caller.
    demand(permission)
    await send()
    await load()
  }
  // The first one present wins, so an action's error comes before those of the lists.
  const error = lookup.error?.message ?? exporting.error?.message ?? list.error ?? references.error
  const actions = { lookup: clearingErrors(lookup), exporting: clearingErrors(exporting) }
  return { filter, change, list, references, error, ...actions, may, load, save }
}
