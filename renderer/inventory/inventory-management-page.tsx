/*
 * Puts the inventory screen together around one shared `page` object from `useInventory`, which
 * carries the lists, the filter, the permissions and the export note. The tabs below read and
 * change that object, while this component holds only which tab is open and which stock action is
 * under way. Buttons for actions and stocktakes appear only where the actor has the permission.
 */
import { ClipboardList } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafeStockItemSummary } from '#contract/inventory.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { AlertCards } from './alert-cards.tsx'
import { inventory } from './inventory-labels.ts'
import { MovementsTab } from './movements-tab.tsx'
import { ACTION_MODES, type ActionMode, modeTitles } from './stock-action.ts'
import { StockActionDialog } from './stock-action-dialog.tsx'
import { StockTab } from './stock-tab.tsx'
import { StocktakeTab } from './stocktake/stocktake-tab.tsx'
import { UnsavedCounts } from './stocktake/unsaved-counts.tsx'
import { useInventory } from './use-inventory.ts'

/**
 * The order of the buttons. `as const` also makes these three the only values that the tab state
 * accepts.
 */
const TABS = ['stock', 'movements', 'stocktake'] as const
const tabLabels = {
  stock: inventory.tabStock,
  movements: inventory.tabMovements,
  stocktake: inventory.tabStocktake,
}

interface InventoryManagementPageProps {
  readonly actor: AuthenticatedUser
}

/** The stock with its alerts and movements, the four stock actions, and stocktakes. */
export function InventoryManagementPage({ actor }: InventoryManagementPageProps) {
  const t = useT()
  const page = useInventory(actor)
  const { filter, stock, alerts, stocktakes, changing, error, exportNote, may, load } = page
  const [tab, setTab] = useState<(typeof TABS)[number]>('stock')
  // Undefined means that no dialog is open. The product is set only when the action starts from a
  // row of the stock tab; from the header the dialog begins with the first listed item.
  const [action, setAction] = useState<{
    readonly mode: ActionMode
    readonly product?: SafeStockItemSummary
  }>()
  // A stocktake in progress mutes the start button, mounts `UnsavedCounts` whichever tab is open,
  // and lets the figures give way in a short window.
  const active = stocktakes.value?.active

  // Doesn't wait for the reload: the dialog opens at once and can't be submitted while the list is
  // loading.
  function open(mode: ActionMode) {
    // the dialog shows a balance, and the tills have gone on selling since the list was loaded
    void stock.reload()
    setAction({ mode })
  }
  const startStocktake = () =>
    changing.run(async () => {
      // The label is put together in the language of whoever starts the stocktake and sent as
      // finished text, so it doesn't follow a later change of language.
      const label = `${t(inventory.stocktake)} ${formatDateTime(new Date().toISOString())}`
      await ipcClient.inventory.startStocktake({ label })
      // Reached only if the request succeeded, since a rejected one throws at the `await`. A
      // failed start leaves the user on the same tab.
      setTab('stocktake')
      await stocktakes.reload()
    })
  // Handed to the open tab as an element, so that each can set it in a row with its own controls.
  const tabs = (
    <ChoiceButtons
      label={t(inventory.title)}
      options={TABS.map(value => ({ value, text: t(tabLabels[value]) }))}
      value={tab}
      onValueChange={setTab}
    />
  )
  return (
    <Page>
      <PageHeader title={t(inventory.title)} description={t(inventory.description)}>
        <RefreshButton request={{ isBusy: page.isLoading, reload: load }} />
        {ACTION_MODES.filter(mode => may(`inventory.${mode}`)).map(mode => (
          <Button key={mode} onClick={() => open(mode)}>
            {t(modeTitles[mode])}
          </Button>
        ))}
        {may('inventory.stocktake') && (
          <Button look={active ? 'outline' : 'primary'} disabled={changing.isBusy} onClick={startStocktake}>
            <ClipboardList />
            {t(inventory.startStocktake)}
          </Button>
        )}
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      {exportNote && <Alert tone={exportNote.tone}>{exportNote.text}</Alert>}
      {active && <UnsavedCounts stocktakeId={active.id} />}
      {/* in a short window, counting needs their room for its lines */}
      <div className={active && tab === 'stocktake' ? '[@media(max-height:45rem)]:hidden' : undefined}>
        <AlertCards alerts={alerts.value} />
      </div>
      {tab === 'stock' && (
        <StockTab page={page} tabs={tabs} onReceive={product => setAction({ mode: 'receive', product })} />
      )}
      {tab === 'movements' && <MovementsTab page={page} tabs={tabs} />}
      {tab === 'stocktake' && <StocktakeTab page={page} tabs={tabs} />}
      {action && (
        <StockActionDialog
          mode={action.mode}
          product={action.product}
          stock={stock}
          isFiltered={filter.search !== '' || filter.status !== 'all'}
          onCompleted={() => {
            // Closing clears the action and unmounts the dialog, so the next one starts without
            // old entries.
            setAction(undefined)
            void page.loadStock()
          }}
          onClose={() => setAction(undefined)}
        />
      )}
    </Page>
  )
}
