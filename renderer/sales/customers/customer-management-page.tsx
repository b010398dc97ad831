/*
 * Shows the customers with their figures, and opens the dialogs that create, view, change or
 * charge them. The filter drives the request; a button or a table row sets the task, and the task
 * decides which dialog is mounted. After a change, the dialog is closed and both list and figures
 * are loaded again.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { AccountFigures } from '#renderer/ui/account-figures.tsx'
import { ACTIVE_ACCOUNTS, AccountFilters } from '#renderer/ui/account-filters.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { CustomerDialog, type CustomerTask } from './customer-dialog.tsx'
import { customers } from './customer-labels.ts'
import { CustomerTable } from './customer-table.tsx'

interface CustomerManagementPageProps {
  readonly actor: AuthenticatedUser
}

/** The customers with their credit limits and balances. */
export function CustomerManagementPage({ actor }: CustomerManagementPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  // Starts with the active accounts, so disabled customers show up once the filter is changed.
  const [filter, setFilter] = useState(ACTIVE_ACCOUNTS)
  // Undefined while no dialog is open.
  const [task, setTask] = useState<CustomerTask>()
  // The report takes no filter, so the figures above the list don't follow the search. The request
  // depends on the filter's two fields rather than on the object: an equal filter in a new object
  // loads nothing.
  const request = useRequest(
    () => Promise.all([ipcClient.customers.list(filter), ipcClient.customers.report()]),
    [filter.search, filter.status],
  )
  // Undefined until the first answer is there, hence the optional figures below.
  const report = request.value?.[1]
  const close = () => setTask(undefined)
  // Closes first, so the dialog doesn't wait for the reload. A failed reload is shown by the
  // page's own alert.
  const closeAndReload = () => {
    close()
    void request.reload()
  }
  return (
    <Page>
      <PageHeader title={t(customers.title)} description={t(customers.pageDescription)}>
        <RefreshButton request={request} />
        {may('customers.create') && (
          <Button look="primary" onClick={() => setTask({ kind: 'create' })}>
            <Plus />
            {t(customers.newCustomer)}
          </Button>
        )}
      </PageHeader>
      {request.error && <Alert>{request.error}</Alert>}
      <AccountFigures
        all={[customers.title, report?.customerCount]}
        withBalance={[customers.withBalance, report?.customersWithBalance]}
        report={report}
      />
      <AccountFilters searchLabel={t(customers.searchNamePhone)} filter={filter} onChange={setFilter} />
      <ListCard>
        <Loaded request={request} label={t(customers.loadingCustomers)}>
          {([list]) => (
            <CustomerTable
              customers={list}
              isNarrowed={request.isNarrowed}
              canUpdate={may('customers.update')}
              canPay={may('customers.pay')}
              canDisable={may('customers.disable')}
              onOpen={setTask}
            />
          )}
        </Loaded>
      </ListCard>
      {task && <CustomerDialog task={task} onClose={close} onChanged={closeAndReload} />}
    </Page>
  )
}
