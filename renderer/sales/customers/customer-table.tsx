/*
 * Shows customers as a table of facts with a column of row actions, or an empty state when there
 * are none. The caller passes the rows and the user's rights; a chosen action goes back through
 * `onOpen` as a task made of its kind and the customer, and nothing is changed here.
 */
import { Users } from 'lucide-react'
import { memo, useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { type AccountRights, accountActionColumn } from '#renderer/ui/account-actions.tsx'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import type { CustomerTask } from './customer-dialog.tsx'
import { customers as labels } from './customer-labels.ts'

interface CustomerTableProps extends AccountRights {
  readonly customers: readonly SafeCustomerSummary[]
  /**
   * Read only when the list is empty: it goes to the empty state and has no effect on the rows.
   */
  readonly isNarrowed: boolean
  readonly onOpen: (task: CustomerTask) => void
}

const ACTION_LABELS = {
  view: labels.viewCustomer,
  edit: labels.editCustomer,
  pay: labels.recordPayment,
  disable: labels.disableCustomer,
  enable: labels.reEnableCustomer,
}

const ROW_HEIGHT = 44
const TABLE_MIN_WIDTH = 700

/** The list has no pages, so only the rows in view are rendered. */
export const CustomerTable = memo(function CustomerTable({ customers, ...actions }: CustomerTableProps) {
  const { isNarrowed, canUpdate, canPay, canDisable, onOpen } = actions
  const t = useT()
  // Keeps the same array between renders until the language function, a right or `onOpen` changes.
  // A caller that passes a new `onOpen` on each render undoes both this and the `memo` around the
  // component.
  const columns = useMemo(
    () => [
      ...factColumns(t),
      accountActionColumn<SafeCustomerSummary>(
        t,
        ACTION_LABELS,
        { canUpdate, canPay, canDisable },
        (kind, customer) => onOpen({ kind, customer }),
      ),
    ],
    [t, canUpdate, canPay, canDisable, onOpen],
  )
  // Stands after the hooks, because React needs the same hooks on every render and a list can go
  // from empty to filled.
  if (customers.length === 0)
    return <EmptyState icon={<Users />} title={t(labels.noCustomers)} isNarrowed={isNarrowed} />
  return <RecordTable rowHeight={ROW_HEIGHT} minWidth={TABLE_MIN_WIDTH} rows={customers} columns={columns} />
})

type Text = (label: Label) => string

/**
 * The titles are translated when this runs, which is why `t` is among the dependencies of the memo
 * above.
 */
const factColumns = (t: Text): Column<SafeCustomerSummary>[] => [
  { title: t(common.name), className: 'font-medium', cell: ({ name }) => name },
  { title: t(common.phone), kind: 'code', width: '18%', cell: ({ phone }) => phone || '—' },
  {
    title: t(labels.creditLimit),
    kind: 'money',
    width: '14%',
    cell: ({ creditLimit }) => formatMoney(creditLimit),
  },
  { title: t(common.balance), kind: 'money', width: '14%', cell: ({ balance }) => formatMoney(balance) },
  {
    title: t(common.status),
    kind: 'center',
    width: '12%',
    cell: ({ isActive }) => <ActiveBadge isActive={isActive} />,
  },
]
