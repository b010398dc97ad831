/*
 * Lays out the searchable, filterable list of menu items and opens the dialogs that change it. The
 * data, the permissions and the running actions all come from `menu`; the state held here is just
 * which item is being edited and which is about to be deleted. A card's button sets one of these,
 * the matching dialog is mounted for as long as it is set, and closing the dialog clears it.
 * Saving and deleting go back through `menu`.
 */
import { Download, LoaderCircle, Plus, Sparkles, UtensilsCrossed } from 'lucide-react'
import { useState } from 'react'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { CatalogReferences } from '#renderer/catalog/catalog-references.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { CategoryButtons } from '../category-buttons.tsx'
import { LoadMoreButton } from '../load-more-button.tsx'
import { menuSearch } from '../menu-search-labels.ts'
import { DeleteItemDialog } from './delete-item-dialog.tsx'
import { MenuCard } from './menu-card.tsx'
import { MenuItemDialog } from './menu-item-dialog.tsx'
import { menu as labels } from './menu-labels.ts'
import type { Menu } from './use-menu.ts'

/** The menu's items as cards, with what finds, adds, changes and exports them. */
export function ItemsTab({ menu }: { readonly menu: Menu }) {
  const t = useT()
  const { may, items, demo, exporting } = menu
  // Undefined while the dialog is closed, 'new' for an empty form, otherwise the item to edit. The
  // setter goes to the cards as it is: React keeps its identity, which lets the memoized cards
  // skip renders.
  const [edited, setEdited] = useState<SafeProductSummary | 'new'>()
  const [deleted, setDeleted] = useState<SafeProductSummary>()

  // Shown in the toolbar and again inside the empty state, with other labels. Without the
  // permission to create, the result is false, which React renders as nothing. Both places share
  // `demo`, so both buttons are disabled while the demo items are being added.
  const addButtons = (demoLabel: Label, newLabel: Label) =>
    may('products.create') && (
      <div className="flex gap-2.5">
        <Button size="large" disabled={demo.isBusy} onClick={demo.seed}>
          <Sparkles />
          {t(demo.isBusy ? labels.seeding : demoLabel)}
        </Button>
        <Button size="large" look="primary" onClick={() => setEdited('new')}>
          <Plus />
          {t(newLabel)}
        </Button>
      </div>
    )
  // Placed at one of two spots, depending on `hasMore`: above the list when there is no further
  // page, or below it next to the button that loads one. The two conditions exclude each other, so
  // the alert appears once at most.
  const loadFailure = items.hasFailed && (
    <div ref={bringIntoView}>
      <Alert>{t(labels.loadFailed)}</Alert>
    </div>
  )
  // The empty state replaces the list only when `isEmpty` says so. During a first load the list is
  // there without cards and the busy line stands below it; once there are cards, a reload leaves
  // them in place and merely marks the list as busy.
  return (
    <div className="thumb-sized flex grow flex-col gap-3">
      <Toolbar>
        <SearchField
          label={t(menuSearch.label)}
          placeholder={t(menuSearch.placeholder)}
          value={items.search}
          onValueChange={items.setSearch}
        />
        {!isWebClient && (
          <Button
            size="large"
            title={t(labels.exportHint)}
            disabled={exporting.isBusy}
            onClick={menu.exportItems}
          >
            {exporting.isBusy ? <LoaderCircle className="animate-spin" /> : <Download />}
            Excel
          </Button>
        )}
        {addButtons(labels.demoItems, labels.newItem)}
      </Toolbar>
      <div className="flex items-start gap-2.5 *:first:flex-1">
        <CategoryButtons
          categories={menu.categories}
          value={items.categoryId}
          onValueChange={items.setCategoryId}
        />
        <CatalogReferences label={labels.categoriesAndUnits} references={menu.references} may={may} />
      </div>
      {exporting.error && <Alert title={t(labels.exportFailed)}>{exporting.error.message}</Alert>}
      {demo.error && <Alert>{demo.error}</Alert>}
      {!items.hasMore && loadFailure}
      {demo.message && (
        <p role="status" className="rounded-medium bg-accent-soft px-3.5 py-2.5 text-accent-text">
          {demo.message}
        </p>
      )}
      {items.isEmpty ? (
        <div className="flex grow *:py-0">
          <EmptyState icon={<UtensilsCrossed />} title={t(labels.empty)} isNarrowed={items.isNarrowed}>
            {addButtons(labels.loadDemoItems, labels.addItem)}
          </EmptyState>
        </div>
      ) : (
        <ul aria-busy={items.isBusy} className="grid grid-cols-[repeat(auto-fill,minmax(10rem,1fr))] gap-3">
          {items.items.map(item => (
            <MenuCard
              key={item.id}
              item={item}
              onEdit={may('products.update') ? setEdited : undefined}
              onDelete={may('products.disable') || may('products.update') ? setDeleted : undefined}
            />
          ))}
        </ul>
      )}
      {items.isBusy && items.items.length === 0 && (
        <BusyLine className="late pt-16">{t(common.loading)}</BusyLine>
      )}
      {/* a further page fails beside its button */}
      {items.hasMore && loadFailure}
      <LoadMoreButton pages={items} />
      {edited && (
        <MenuItemDialog
          product={edited === 'new' ? undefined : edited}
          categories={menu.categories}
          units={menu.units}
          systemRateBps={menu.systemRateBps}
          onSubmit={menu.saveItem}
          onClose={() => setEdited(undefined)}
          closeAndReload={() => {
            // The dialog goes first and the reload isn't awaited, so closing doesn't wait for the
            // list. The reload is needed because the save may have been stored although no answer
            // came, and the cards would then show old values.
            setEdited(undefined)
            void items.reload()
          }}
        />
      )}
      {deleted && (
        <DeleteItemDialog
          item={deleted}
          onConfirm={() => menu.deleteItem(deleted)}
          onClose={() => setDeleted(undefined)}
        />
      )}
    </div>
  )
}
