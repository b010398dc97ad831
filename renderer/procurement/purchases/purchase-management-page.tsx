/*
 * Holds the state of the purchases screen: tab, search and page, open task and paper error. The
 * list, the active suppliers and the report are requested whichever tab is shown, since the
 * figures and dialogs need them too. Buttons and tables set a task, and `PurchaseDialogs` opens
 * what it calls for. After a completed change the task is cleared and all three requests are
 * loaded again.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader, Toolbar } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { purchases } from '../purchase-labels.ts'
import { suppliers } from '../supplier-labels.ts'
import { DesktopExport } from './desktop-export.tsx'
import { PurchaseDialogs, type Task } from './purchase-dialogs.tsx'
import { PurchaseList } from './purchase-list.tsx'
import { PurchaseFigures, PurchaseReport } from './purchase-report.tsx'
import { ReportExportBlock } from './report-export-block.tsx'
import { SupplierBalanceTable } from './supplier-balance-table.tsx'
import { buildSuppliersExport } from './suppliers-export.ts'

/**
 * Goes out with each list request; the pager reads the size from the answer instead.
 */
const PAGE_SIZE = 50
/**
 * One lasting array, so that the dialogs get the same prop in each render until the suppliers are
 * there; a literal `[]` would be a new one each time.
 */
const NO_SUPPLIERS: readonly SafeSupplierSummary[] = []
/**
 * `as const` keeps the ids as literal types, from which the type of `tab` is taken. Each id has
 * its own block in the markup below, so a new one needs a block too.
 */
const TABS = [
  ['purchases', purchases.title],
  ['suppliers', suppliers.title],
  ['report', common.report],
] as const

/** Purchases and their returns, what is owed to whom, and the reports of both. */
export function PurchaseManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  const [tab, setTab] = useState<(typeof TABS)[number][0]>('purchases')
  // Kept together because a new search has to start at page 1: someone on page 3 may now search
  // for something that fills only one.
  const [{ search, page }, setAsked] = useState({ search: '', page: 1 })
  const [task, setTask] = useState<Task>()
  // For exports and for late failures of the preview, which don't belong to any of the three
  // requests.
  const [paperError, setPaperError] = useState<string>()
  const list = useRequest(
    () => ipcClient.purchases.list({ search, page, pageSize: PAGE_SIZE }),
    [search, page],
  )
  // Serves the balance table, the dialogs and the report export. Its value also decides whether
  // purchases can be paid from the list.
  const active = useRequest(() => ipcClient.suppliers.list({ status: 'active' }), [])
  const report = useRequest(() => ipcClient.purchases.report(), [])
  const activeSuppliers = active.value ?? NO_SUPPLIERS
  // Shows one message at a time, the first in this order, so a paper error hides a failed request
  // until it is cleared.
  const error = paperError ?? list.error ?? active.error ?? report.error

  // The paper error has to be cleared by hand, as no request holds it. The three loads run side by
  // side, and the promise is fulfilled only when all of them are.
  async function reload() {
    setPaperError(undefined)
    await Promise.all([list.reload(), active.reload(), report.reload()])
  }
  // Enough when a dialog is merely dismissed, as nothing has to be loaded again.
  const close = () => setTask(undefined)
  // The dialog closes at once and doesn't wait for the new figures; `void` says that the promise
  // is deliberately not awaited.
  const closeAndReload = () => {
    close()
    void reload()
  }
  // Asks anew at each export, with every status, because the suppliers loaded for the screen are
  // only the active ones.
  const suppliersExport = async () =>
    buildSuppliersExport(await ipcClient.suppliers.list({ status: 'all' }), t, new Date())
  // The dialogs stand outside the tab blocks, so a change of tab doesn't unmount them. The search
  // and the page outlast it as well, since they are state of the page and not of the list.
  return (
    <Page>
      <PageHeader title={t(purchases.title)} description={t(purchases.pageDescription)}>
        <RefreshButton request={{ isBusy: list.isBusy || active.isBusy || report.isBusy, reload }} />
        {may('suppliers.create') && (
          <Button onClick={() => setTask({ kind: 'new-supplier' })}>
            <Plus />
            {t(common.supplier)}
          </Button>
        )}
        {may('purchases.complete') && (
          <Button look="primary" onClick={() => setTask({ kind: 'new-purchase' })}>
            <Plus />
            {t(purchases.newPurchase)}
          </Button>
        )}
      </PageHeader>
      {!isWebClient && <ReportExportBlock suppliers={activeSuppliers} showError={setPaperError} />}
      {error && <Alert>{error}</Alert>}
      <PurchaseFigures report={report.value} />
      <Toolbar>
        <ChoiceButtons
          label={t(purchases.title)}
          options={TABS.map(([value, label]) => ({ value, text: t(label) }))}
          value={tab}
          onValueChange={setTab}
        />
        {tab === 'purchases' && (
          <SearchField
            label={t(purchases.searchInvoiceSupplier)}
            value={search}
            onValueChange={search => setAsked({ search, page: 1 })}
          />
        )}
        {tab === 'suppliers' && (
          <>
            <p className="flex-1 text-small leading-4 text-quiet">{t(suppliers.description)}</p>
            <DesktopExport build={suppliersExport} showError={setPaperError} />
          </>
        )}
      </Toolbar>
      {tab === 'purchases' && (
        <PurchaseList
          request={list}
          page={page}
          onPageChange={page => setAsked({ search, page })}
          canReturn={may('purchases.return')}
          // the payment form needs the supplier's balance
          canPay={may('purchases.pay') && active.value !== undefined}
          onOpen={setTask}
        />
      )}
      {tab === 'suppliers' && (
        <ListCard>
          <Loaded request={active} label={t(suppliers.loadingSuppliers)}>
            {found => (
              <SupplierBalanceTable suppliers={found} canPay={may('purchases.pay')} onOpen={setTask} />
            )}
          </Loaded>
        </ListCard>
      )}
      {tab === 'report' && (
        <ListCard>
          <Loaded request={report} label={t(common.loading)}>
            {figures => <PurchaseReport report={figures} />}
          </Loaded>
        </ListCard>
      )}
      <PurchaseDialogs
        task={task}
        suppliers={activeSuppliers}
        canPrint={may('printing.print')}
        onClose={close}
        onChanged={closeAndReload}
        onLateFailure={setPaperError}
      />
    </Page>
  )
}
