import { Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CustomerListQuery, CustomerReportSummary } from '#contract/customers.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader, Toolbar } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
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
  const [search, setSearch] = useState('')
  const [status, setStatus] = useState<CustomerListQuery['status']>('active')
  const [task, setTask] = useState<CustomerTask>()
  const request = useRequest(
    () => Promise.all([ipcClient.customers.list({ search, status }), ipcClient.customers.report()]),
    [search, status],
  )
  const close = () => setTask(undefined)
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
      <CustomerFigures report={request.value?.[1]} />
      <Toolbar>
        <SearchField label={t(customers.searchNamePhone)} value={search} onValueChange={setSearch} />
        <Select
          aria-label={t(common.status)}
          options={STATUSES.map(value => ({ value, text: t(common[value]) }))}
          value={status}
          onValueChange={setStatus}
        />
      </Toolbar>
      <ListCard>
        <Loaded request={request} label={t(customers.loadingCustomers)}>
          {([list]) => (
            <CustomerTable
              customers={list}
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

const STATUSES = ['all', 'active', 'disabled'] as const

/** About all customers, whatever the search. Dashes until the report arrives, so that the page doesn't jump. */
function CustomerFigures({ report }: { readonly report: CustomerReportSummary | undefined }) {
  const t = useT()
  return (
    <div className="grid grid-cols-2 gap-3 sm:grid-cols-[1fr_1fr_1fr_1.6fr]">
      <FigureCard label={t(customers.title)} value={String(report?.customerCount ?? '—')} />
      <FigureCard label={t(common.active)} value={String(report?.activeCount ?? '—')} />
      <FigureCard label={t(customers.withBalance)} value={String(report?.customersWithBalance ?? '—')} />
      <FigureCard label={t(common.outstanding)} value={report ? formatMoney(report.totalOutstanding) : '—'} />
    </div>
  )
}
