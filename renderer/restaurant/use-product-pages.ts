import { useEffect, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { ONLINE_ONLY_SKUS } from '#common/online-only.ts'
import type { ProductItemKind, ProductListResult, SafeProductSummary } from '#contract/products.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

interface ProductPagesOptions {
  readonly itemKind: ProductItemKind
  readonly pageSize: number
  /** How long typing must pause before the search is sent. Opening and a category ask at once. */
  readonly pauseMs: number
}

export type ProductPages = ReturnType<typeof useProductPages>

const NO_ITEMS: readonly SafeProductSummary[] = []

/** The active products of one kind by name: searched, filtered by category, and grown by "Load more". */
export function useProductPages({ itemKind, pageSize, pauseMs }: ProductPagesOptions) {
  const [search, setSearch] = useState('')
  const [settledSearch, setSettledSearch] = useState('')
  const [categoryId, setCategoryId] = useState<string | null>(null)
  useEffect(() => {
    const pause = setTimeout(() => setSettledSearch(search.trim()), pauseMs)
    return () => clearTimeout(pause)
  }, [search, pauseMs])

  async function ask(page: number): Promise<ProductListResult> {
    const query = { search: settledSearch, status: 'active', itemKind, categoryId, page, pageSize } as const
    const found = await ipcClient.products.list(query)
    // sold with online orders only, and free of charge anywhere else
    return { ...found, items: found.items.filter(({ sku }) => !ONLINE_ONLY_SKUS.includes(sku)) }
  }
  const next = useAction()
  const first = useRequest(() => {
    next.clearError()
    return ask(1)
  }, [settledSearch, categoryId ?? undefined, itemKind, pageSize])
  // later pages count only with the first page that they continue, so a new search drops their late answers
  const [grown, setGrown] = useState<{ from: ProductListResult; list: ProductListResult }>()
  const list = grown && grown.from === first.value ? grown.list : first.value

  const loadMore = () =>
    next.run(async () => {
      const from = first.value
      if (from && list && !first.isBusy) setGrown({ from, list: appended(list, await ask(list.page + 1)) })
    })
  const isBusy = first.isBusy || next.isBusy
  const hasFailed = first.error !== undefined || next.error !== undefined
  return {
    search,
    setSearch,
    categoryId,
    setCategoryId,
    /** After a failed load, those from before it. */
    items: list?.items ?? NO_ITEMS,
    /** Changes when another search or category is answered: as a `key`, it scrolls the list to its top. */
    listKey: first.answered,
    isBusy,
    hasFailed,
    isEmpty: !isBusy && !hasFailed && list?.items.length === 0,
    isNarrowed: first.isNarrowed,
    hasMore: first.error === undefined && list !== undefined && list.page * pageSize < list.total,
    loadMore,
    /** Back to a fresh first page. Never rejects. */
    reload: first.reload,
  }
}

/** A product added meanwhile pushes one that is already shown onto the next page. */
function appended(shown: ProductListResult, page: ProductListResult): ProductListResult {
  const ids = new Set(shown.items.map(({ id }) => id))
  return { ...page, items: [...shown.items, ...page.items.filter(({ id }) => !ids.has(id))] }
}
