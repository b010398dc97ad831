/*
 * Shows the stock list under a toolbar with search, status filter and export. The filter lives in
 * the page object, and each control writes a whole new filter there instead of keeping state of
 * its own. The request in the same object drives the loading state, the table or empty state, and
 * the pager. Receiving goes from a table row straight to the parent's handler.
 */
import { PackageSearch } from 'lucide-react'
import type { ReactNode } from 'react'
import { type SafeStockItemSummary, STOCK_STATUS_FILTERS } from '#contract/inventory.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { InventoryExportButton } from './inventory-export-button.tsx'
import { inventory } from './inventory-labels.ts'
import { ListPager } from './list-pager.tsx'
import { StockTable } from './stock-table.tsx'
import type { InventoryPage } from './use-inventory.ts'

/**
 * Looked up with each value of STOCK_STATUS_FILTERS, so a filter added to the contract needs a
 * label here.
 */
const FILTER_LABELS = {
  all: inventory.allStock,
  low: inventory.lowStock,
  out: inventory.outOfStock,
  expiring: inventory.expiringSoon,
  expired: inventory.expired,
  damaged: inventory.damaged,
}

interface StockTabProps {
  readonly page: InventoryPage
  readonly tabs: ReactNode
  /**
   * Reaches the table only if the user may receive stock. Otherwise the table gets undefined.
   */
  readonly onReceive: (item: SafeStockItemSummary) => void
}

export function StockTab({ page, tabs, onReceive }: StockTabProps) {
  const t = useT()
  // A new search or status also sets page 1, because page 5 of the old list may not exist in a
  // shorter one. The pager changes the page alone and keeps both.
  const { filter, setFilter, stock, may } = page
  return (
    <>
      <Toolbar>
        {tabs}
        <SearchField
          label={t(inventory.searchSkuName)}
          className="min-w-40 grow-12 basis-40"
          value={filter.search}
          onValueChange={search => setFilter({ ...filter, search, page: 1 })}
        />
        <Select
          aria-label={t(common.status)}
          options={STOCK_STATUS_FILTERS.map(value => ({ value, text: t(FILTER_LABELS[value]) }))}
          value={filter.status}
          onValueChange={status => setFilter({ ...filter, status, page: 1 })}
        />
        <InventoryExportButton tab="stock" page={page} />
      </Toolbar>
      <ListCard>
        <Loaded request={stock} label={t(common.loading)}>
          {({ items }) =>
            items.length > 0 ? (
              <StockTable items={items} onReceive={may('inventory.receive') ? onReceive : undefined} />
            ) : (
              <EmptyState
                icon={<PackageSearch />}
                title={t(inventory.noStock)}
                isNarrowed={stock.isNarrowed}
              />
            )
          }
        </Loaded>
        <ListPager list={stock} page={filter.page} onPageChange={page => setFilter({ ...filter, page })} />
      </ListCard>
    </>
  )
}
