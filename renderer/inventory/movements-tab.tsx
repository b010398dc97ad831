/*
 * Shows the movement journal one page at a time, with the tab buttons and the export above it. The
 * list and the page number belong to the shared `page` object, so this component has no state of
 * its own; choosing a page sets the number there.
 */
import { ArrowLeftRight } from 'lucide-react'
import type { ReactNode } from 'react'
import type { SafeInventoryMovementSummary } from '#contract/inventory.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard } from '#renderer/ui/page.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { InventoryExportButton } from './inventory-export-button.tsx'
import { inventory } from './inventory-labels.ts'
import { ListPager } from './list-pager.tsx'
import type { InventoryPage } from './use-inventory.ts'

interface MovementsTabProps {
  readonly page: InventoryPage
  readonly tabs: ReactNode
}

export function MovementsTab({ page, tabs }: MovementsTabProps) {
  const t = useT()
  const { movements, movementPage, setMovementPage } = page
  // The type is shown as its bare code in both languages, unlike in an Arabic export. Notes use
  // `||` so that an empty text also becomes a dash, while the actor needs only `??` for a missing
  // one.
  const columns: Column<SafeInventoryMovementSummary>[] = [
    { title: t(inventory.when), kind: 'date', width: 165, cell: row => formatDateTime(row.createdAt) },
    { title: t(common.type), kind: 'code', width: 150, cell: row => row.type },
    { title: t(common.product), cell: row => row.productName },
    { title: t(inventory.variance), kind: 'quantity', width: 80, cell: row => row.quantityDelta },
    { title: t(inventory.actor), width: '14%', cell: row => row.actor?.displayName ?? '—' },
    { title: t(common.notes), width: '16%', cell: row => row.notes || '—' },
  ]
  // The pager stands outside `Loaded`, so it doesn't depend on there being rows to show. An empty
  // list gets its own message in place of a table without lines.
  return (
    <>
      <div className="flex items-center justify-between gap-2.5">
        {tabs}
        <InventoryExportButton tab="movements" page={page} />
      </div>
      <ListCard>
        <Loaded request={movements} label={t(common.loading)}>
          {({ items }) =>
            items.length > 0 ? (
              <RecordTable columns={columns} rows={items} rowHeight={40} />
            ) : (
              <EmptyState icon={<ArrowLeftRight />} title={t(inventory.noMovements)} />
            )
          }
        </Loaded>
        <ListPager list={movements} page={movementPage} onPageChange={setMovementPage} />
      </ListCard>
    </>
  )
}
