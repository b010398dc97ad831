/*
 * Shows the suppliers page: totals, filters, the table, and the dialogs opened from it. A single
 * `task` state says which dialog is open and for which supplier; the table and the create button
 * set it, and closing clears it. One request supplies both the list and the totals, so a reload
 * after a change refreshes the two together.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { AccountFigures } from '#renderer/ui/account-figures.tsx'
import { ACTIVE_ACCOUNTS, AccountFilters } from '#renderer/ui/account-filters.tsx'
import { AccountStatusDialog } from '#renderer/ui/account-status-dialog.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { suppliers } from '../supplier-labels.ts'
import { SupplierDetailDialog } from './supplier-detail-dialog.tsx'
import { SupplierFormDialog } from './supplier-form-dialog.tsx'
import { SupplierPaymentDialog } from './supplier-payment-dialog.tsx'
import { SupplierTable, type SupplierTask } from './supplier-table.tsx'

/**
 * Wording for the shared account status dialog, which gets it from outside because it is not
 * specific to suppliers.
 */
const STATUS_LABELS = {
  disable: suppliers.disableSupplier,
  enable: suppliers.reEnableSupplier,
  disableMessage: suppliers.disableMessage,
  enableMessage: suppliers.enableMessage,
  unnamed: suppliers.thisSupplier,
}

/** The suppliers, with what the shop owes each. */
export function SupplierManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  // The page opens on active accounts; the user widens the list with the filters.
  const [filter, setFilter] = useState(ACTIVE_ACCOUNTS)
  // Undefined means no dialog. With one value for all of them, two tasks can't be open at once.
  const [task, setTask] = useState<SupplierTask>()
  // The filter goes to the list alone, so the totals don't shrink when the user searches. The
  // dependencies are the filter's two fields rather than the object, so a new object with equal
  // values causes no new request.
  const request = useRequest(
    () => Promise.all([ipcClient.suppliers.list(filter), ipcClient.suppliers.report()]),
    [filter.search, filter.status],
  )
  // Undefined until the first load succeeds, so the figures are drawn before their numbers are
  // known.
  const report = request.value?.[1]
  // The empty object lets both names be read, as undefined, when there is no task.
  const { kind, supplier } = task ?? {}
  const onClose = () => setTask(undefined)
  // For dialogs that are finished once they succeed. The detail dialog gets `request.reload`
  // instead, because it stays open after a return.
  const onChanged = () => {
    onClose()
    void request.reload()
  }
  // The payment dialog is always mounted and switched by `open`, so it can remember the payment
  // method; the others are mounted per task and start afresh. A user may pay with either of two
  // rights, and `through` picks the route that matches: someone with just "purchases.pay" goes
  // through `purchases`.
  return (
    <Page>
      <PageHeader title={t(suppliers.title)} description={t(suppliers.pageDescription)}>
        <RefreshButton request={request} />
        {may('suppliers.create') && (
          <Button look="primary" onClick={() => setTask({ kind: 'create' })}>
            <Plus />
            {t(suppliers.newSupplier)}
          </Button>
        )}
      </PageHeader>
      {request.error && <Alert>{request.error}</Alert>}
      <AccountFigures
        all={[suppliers.title, report?.supplierCount]}
        withBalance={[suppliers.suppliersWithBalance, report?.suppliersWithBalance]}
        report={report}
      />
      <AccountFilters searchLabel={t(suppliers.searchNamePhoneEmail)} filter={filter} onChange={setFilter} />
      <ListCard>
        <Loaded request={request} label={t(suppliers.loadingSuppliers)}>
          {([list]) => (
            <SupplierTable
              suppliers={list}
              isNarrowed={request.isNarrowed}
              canUpdate={may('suppliers.update')}
              canPay={may('suppliers.pay') || may('purchases.pay')}
              canDisable={may('suppliers.disable')}
              onOpen={setTask}
            />
          )}
        </Loaded>
      </ListCard>
      {(kind === 'create' || kind === 'edit') && (
        <SupplierFormDialog supplier={supplier} onClose={onClose} onChanged={onChanged} />
      )}
      {kind === 'view' && supplier && (
        <SupplierDetailDialog
          supplierId={supplier.id}
          canReturn={may('purchases.return')}
          onClose={onClose}
          onReturned={request.reload}
        />
      )}
      {kind === 'toggle' && supplier && (
        <AccountStatusDialog
          account={supplier}
          labels={STATUS_LABELS}
          requests={ipcClient.suppliers}
          onClose={onClose}
          onChanged={onChanged}
        />
      )}
      <SupplierPaymentDialog
        asksReference
        open={kind === 'pay'}
        supplier={supplier}
        through={may('suppliers.pay') ? 'suppliers' : 'purchases'}
        onOpenChange={onClose}
        onCompleted={onChanged}
      />
    </Page>
  )
}
