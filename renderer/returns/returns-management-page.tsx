/*
 * Shows the returns made so far and, on two more tabs, the sales and purchases to make one from.
 * Choosing a row fetches its document by id, and storing that in state is what opens the dialog. A
 * finished sale return leads back to the unfiltered history and leaves its credit note on the
 * page; a finished purchase return closes the dialog and reloads the history. One error line
 * serves fetching, printing and the lists.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import type { ReturnListQuery, ReturnReportSummary } from '#contract/returns.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { PurchaseReturnDialog } from '#renderer/procurement/returns/purchase-return-dialog.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader, Toolbar } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { ReturnHistoryTable } from './return-history-table.tsx'
import { ReturnableSearch } from './returnable-search.tsx'
import { ReturnablePurchasesTable, ReturnableSalesTable } from './returnable-tables.tsx'
import { ReturnedBox } from './returned-box.tsx'
import { returnsLabels as labels } from './returns-labels.ts'
import { SaleReturnDialog } from './sale-return-dialog.tsx'
import { useReturnable } from './use-returnable.ts'

type Tab = 'history' | 'sales' | 'purchases'

/**
 * Sent as the page size. With more matches than this, a narrower search or kind is the way to the
 * others.
 */
const HISTORY_LENGTH = 50

/** The returns of customers and to suppliers: those made so far, and the documents to make one from. */
export function ReturnsManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  const [tab, setTab] = useState<Tab>('history')
  const [search, setSearch] = useState('')
  const [kind, setKind] = useState<ReturnListQuery['kind']>('all')
  // The list and the report travel as one request: value[0] is the list, value[1] the report, and
  // if either call fails, neither arrives. A reload therefore refreshes the figures too. The
  // report takes no search, yet is fetched again when search or kind changes.
  const history = useRequest(
    () =>
      Promise.all([
        ipcClient.returns.list({ search, kind, pageSize: HISTORY_LENGTH }),
        ipcClient.returns.report(),
      ]),
    [search, kind],
  )
  // Both lists are set up whichever tab is open. Without the right, the first search is skipped,
  // the list stays empty until somebody searches, and its rows get no onReturn.
  const sales = useReturnable(query => ipcClient.returns.searchSales(query), may('sales.return'))
  const purchases = useReturnable(query => ipcClient.returns.searchPurchases(query), may('purchases.return'))

  // Undefined while the dialog is closed. Closing unmounts it, so quantities typed for one sale
  // can't reach the next.
  const [sale, setSale] = useState<SafeSaleSummary>()
  const [purchase, setPurchase] = useState<SafePurchaseSummary>()
  /** The credit note just written. */
  const [note, setNote] = useState<SafeSaleSummary>()
  const [printFailure, setPrintFailure] = useState<string>()
  // Shared by both openers, so a failure has to be cleared on changing the tab or searching again.
  const opening = useAction()
  // State is set only once the answer is there: after a failed fetch no dialog opens, and
  // opening.error has the message.
  const openSale = (id: string) => opening.run(async () => setSale(await ipcClient.sales.get(id)))
  const openPurchase = (id: string) => opening.run(async () => setPurchase(await ipcClient.purchases.get(id)))
  function close() {
    setSale(undefined)
    setPurchase(undefined)
  }
  // For purchase returns: the user stays on the tab while the history and its figures are fetched
  // again.
  function closeAndReload() {
    close()
    void history.reload()
  }
  // A failed opening comes first in the error line and would otherwise hide what the next tab has
  // to say.
  function showTab(next: Tab) {
    opening.clearError()
    setTab(next)
  }
  // A search or kind left in place could hide the return just made. Resetting them starts a new
  // request only if they change, so the reload is needed when both already had their defaults. The
  // sale dialog also calls this when a return may have been recorded without an answer.
  function showNewestReturns() {
    setSearch('')
    setKind('all')
    showTab('history')
    closeAndReload()
  }

  // An old print failure belongs to the previous note and would otherwise stand beside the new
  // one.
  function finish(written: SafeSaleSummary) {
    showNewestReturns()
    setPrintFailure(undefined)
    setNote(written)
  }

  const shown = { history, sales: sales.request, purchases: purchases.request }[tab]
  // The first message present wins. The history's error counts on every tab, since its request
  // also fills the figures: on the sales tab, a failed report is still seen.
  const error = opening.error?.message ?? printFailure ?? shown.error ?? history.error
  return (
    <Page>
      <PageHeader title={t(labels.title)} description={t(labels.pageDescription)}>
        <RefreshButton request={history} />
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      {note && <ReturnedBox note={note} canPrint={may('printing.print')} showError={setPrintFailure} />}
      <ReturnFigures report={history.value?.[1]} />
      <Toolbar>
        <ChoiceButtons
          label={t(labels.title)}
          options={[
            { value: 'history', text: t(labels.tabHistory) },
            { value: 'sales', text: t(labels.tabSales) },
            { value: 'purchases', text: t(labels.tabPurchases) },
          ]}
          value={tab}
          onValueChange={showTab}
        />
        {tab === 'history' && (
          <>
            <SearchField
              label={t(labels.searchInvoicePartyReason)}
              value={search}
              onValueChange={setSearch}
            />
            <Select
              aria-label={t(common.kind)}
              options={[
                { value: 'all', text: t(labels.allReturns) },
                { value: 'sale', text: t(labels.tabSales) },
                { value: 'purchase', text: t(labels.tabPurchases) },
              ]}
              value={kind}
              onValueChange={setKind}
            />
          </>
        )}
        {tab === 'sales' && (
          <ReturnableSearch
            label={t(labels.searchInvoiceCustomer)}
            list={sales}
            onSearch={opening.clearError}
          />
        )}
        {tab === 'purchases' && (
          <ReturnableSearch
            label={t(labels.searchInvoiceSupplier)}
            list={purchases}
            onSearch={opening.clearError}
          />
        )}
      </Toolbar>
      <ListCard>
        {tab === 'history' && (
          <Loaded request={history} label={t(labels.loadingReturns)}>
            {([{ items }]) => <ReturnHistoryTable returns={items} isNarrowed={history.isNarrowed} />}
          </Loaded>
        )}
        {tab === 'sales' && (
          <Loaded request={sales.request} label={t(common.loading)}>
            {rows => (
              <ReturnableSalesTable
                rows={rows}
                isNarrowed={sales.request.isNarrowed}
                onReturn={may('sales.return') ? openSale : undefined}
              />
            )}
          </Loaded>
        )}
        {tab === 'purchases' && (
          <Loaded request={purchases.request} label={t(common.loading)}>
            {rows => (
              <ReturnablePurchasesTable
                rows={rows}
                isNarrowed={purchases.request.isNarrowed}
                onReturn={may('purchases.return') ? openPurchase : undefined}
              />
            )}
          </Loaded>
        )}
      </ListCard>
      {sale && (
        <SaleReturnDialog
          sale={sale}
          onClose={close}
          onReturned={finish}
          closeAndReload={showNewestReturns}
        />
      )}
      <PurchaseReturnDialog purchase={purchase} onClose={close} onReturned={closeAndReload} />
    </Page>
  )
}

/** About all returns, whatever the search. Dashes until the report arrives, so that the page doesn't jump. */
function ReturnFigures({ report }: { readonly report: ReturnReportSummary | undefined }) {
  const t = useT()
  // Compares with undefined, so that a total of 0 is formatted as money and not shown as a dash.
  const money = (amount: number | undefined) => (amount === undefined ? '—' : formatMoney(amount))
  return (
    <div className="grid grid-cols-2 gap-3 sm:grid-cols-[1fr_1fr_1.3fr_1.3fr]">
      <FigureCard label={t(labels.saleReturnCount)} value={String(report?.saleReturnCount ?? '—')} />
      <FigureCard label={t(labels.purchaseReturnCount)} value={String(report?.purchaseReturnCount ?? '—')} />
      <FigureCard label={t(labels.saleReturnTotal)} value={money(report?.totalSaleReturns)} />
      <FigureCard label={t(labels.purchaseReturnTotal)} value={money(report?.totalPurchaseReturns)} />
    </div>
  )
}
