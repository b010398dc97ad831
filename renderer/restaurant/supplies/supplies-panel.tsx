/*
 * Lists the supplies with a search field and a button for more pages, and opens one dialog for
 * both adding and editing. The rows come from the same paged product look-up as the café menu,
 * narrowed to the kind "supply". After a save the dialog closes and the pages are loaded again, so
 * the table shows what was stored and not what was typed.
 */
import { PackageOpen, Plus } from 'lucide-react'
import { useState } from 'react'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Reloading } from '#renderer/ui/loading.tsx'
import { Card, Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { LoadMoreButton } from '../load-more-button.tsx'
import { useProductPages } from '../use-product-pages.ts'
import { SupplyDialog } from './supply-dialog.tsx'
import { supplies } from './supply-labels.ts'
import { SupplyTable } from './supply-table.tsx'

interface SuppliesPanelProps {
  readonly units: readonly SafeUnitSummary[]
  /**
   * Without this the button for a new supply is not rendered.
   */
  readonly canCreate: boolean
  /**
   * Without this the table gets no edit handler and leaves out its actions column.
   */
  readonly canUpdate: boolean
}

/** The café's cups, napkins and the like: bought and stocked, but never sold. */
export function SuppliesPanel({ units, canCreate, canUpdate }: SuppliesPanelProps) {
  const t = useT()
  const pages = useProductPages({ itemKind: 'supply', pageSize: 100, pauseMs: 250 })
  // Three states in one value: undefined is closed, an empty object is open for a new supply, and
  // an object with a supply is open to edit it.
  const [dialog, setDialog] = useState<{ readonly supply?: SafeProductSummary }>()
  const close = () => setDialog(undefined)
  return (
    <div className="thumb-sized flex grow flex-col gap-3">
      <Toolbar>
        <SearchField
          label={t(supplies.search)}
          placeholder={t(supplies.searchHint)}
          value={pages.search}
          onValueChange={pages.setSearch}
        />
        {canCreate && (
          <Button look="primary" onClick={() => setDialog({})}>
            <Plus />
            {t(supplies.newSupply)}
          </Button>
        )}
      </Toolbar>
      <p className="text-small text-quiet">{t(supplies.help)}</p>
      {pages.hasFailed && <Alert>{t(supplies.loadFailed)}</Alert>}
      <Card className="min-h-44 overflow-hidden">
        <Reloading isBusy={pages.isBusy} label={t(common.loading)}>
          {pages.items.length > 0 && (
            <SupplyTable
              rows={pages.items}
              onEdit={canUpdate ? supply => setDialog({ supply }) : undefined}
            />
          )}
          {pages.isEmpty && (
            <EmptyState icon={<PackageOpen />} title={t(supplies.none)} isNarrowed={pages.isNarrowed} />
          )}
        </Reloading>
      </Card>
      <LoadMoreButton pages={pages} />
      {dialog && (
        <SupplyDialog
          supply={dialog.supply}
          units={units}
          onSaved={() => {
            // Also runs when the dialog is dismissed after a form was sent, because the list may
            // be out of date by then. The reload is not awaited, so the dialog does not stay open
            // for it.
            close()
            void pages.reload()
          }}
          onClose={close}
        />
      )}
    </div>
  )
}
