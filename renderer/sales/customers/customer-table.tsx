import { Eye, Pencil, UserCheck, UserX, Wallet } from 'lucide-react'
import { memo, type ReactNode, useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import type { CustomerTask } from './customer-dialog.tsx'
import { customers as labels } from './customer-labels.ts'

interface CustomerActions {
  readonly canUpdate: boolean
  readonly canPay: boolean
  readonly canDisable: boolean
  readonly onOpen: (task: CustomerTask) => void
}

interface CustomerTableProps extends CustomerActions {
  readonly customers: readonly SafeCustomerSummary[]
}

const ROW_HEIGHT = 44
const TABLE_MIN_WIDTH = 700

/** The list has no pages, so only the rows in view are rendered. */
export const CustomerTable = memo(function CustomerTable({ customers, ...actions }: CustomerTableProps) {
  const { canUpdate, canPay, canDisable, onOpen } = actions
  const t = useT()
  const columns = useMemo(
    () => [...factColumns(t), actionColumn(t, { canUpdate, canPay, canDisable, onOpen })],
    [t, canUpdate, canPay, canDisable, onOpen],
  )
  return <RecordTable rowHeight={ROW_HEIGHT} minWidth={TABLE_MIN_WIDTH} rows={customers} columns={columns} />
})

type Text = (label: Label) => string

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

const actionColumn = (
  t: Text,
  { canUpdate, canPay, canDisable, onOpen }: CustomerActions,
): Column<SafeCustomerSummary> => ({
  title: t(common.actions),
  kind: 'actions',
  width: 164,
  cell(customer) {
    const action = (kind: Exclude<CustomerTask['kind'], 'create'>, label: Label, icon: ReactNode) => (
      <IconButton
        label={`${t(label)} ${customer.name}`}
        hint={t(label)}
        onClick={() => onOpen({ kind, customer })}
      >
        {icon}
      </IconButton>
    )
    return (
      <div className="flex justify-end">
        {/* first, so that the buttons that every row has stay in line */}
        {canPay && customer.balance > 0 && action('pay', labels.recordPayment, <Wallet />)}
        {action('view', labels.viewCustomer, <Eye />)}
        {canUpdate && action('edit', labels.editCustomer, <Pencil />)}
        {canDisable &&
          (customer.isActive
            ? action('toggle', labels.disableCustomer, <UserX />)
            : action('toggle', labels.reEnableCustomer, <UserCheck />))}
      </div>
    )
  },
})
