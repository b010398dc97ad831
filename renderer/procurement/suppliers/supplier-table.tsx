/*
 * Shows the suppliers as a table, or an empty state when the list has none. Each row ends in the
 * actions that the user's rights allow, and choosing one reports a `SupplierTask` to the page,
 * which opens the matching dialog. The columns are memoized, so a render that changes neither
 * language, rights nor handler can reuse them.
 */
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { type AccountAction, type AccountRights, accountActionColumn } from '#renderer/ui/account-actions.tsx'
import { ActiveBadge } from '#renderer/ui/active-badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { suppliers as labels } from '../supplier-labels.ts'
import { NoSuppliers } from './no-suppliers.tsx'

/** Which dialog of the suppliers page is open, and for whom. */
export interface SupplierTask {
  readonly kind: AccountAction | 'create'
  /**
   * Absent when creating; the table's own actions always fill it in.
   */
  readonly supplier?: SafeSupplierSummary
}

interface SupplierTableProps extends AccountRights {
  readonly suppliers: readonly SafeSupplierSummary[]
  readonly isNarrowed: boolean
  readonly onOpen: (task: SupplierTask) => void
}

/**
 * Disabling and enabling are a single task for the page, `toggle`, but need a label each.
 */
const ACTION_LABELS = {
  view: labels.viewSupplier,
  edit: labels.editSupplier,
  pay: labels.recordPayment,
  disable: labels.disableSupplier,
  enable: labels.reEnableSupplier,
}

/**
 * Fixed, because rendering just the rows in view requires knowing how much room the others take:
 * 100 rows count as 4,400.
 */
const ROW_HEIGHT = 44
const TABLE_MIN_WIDTH = 700

/** The list has no pages, so only the rows in view are rendered. */
export function SupplierTable({ suppliers, isNarrowed, ...actions }: SupplierTableProps) {
  // Taken apart so that `useMemo` can depend on the single values. The rest object `actions` is
  // new on every render and would defeat it.
  const { canUpdate, canPay, canDisable, onOpen } = actions
  const t = useT()
  const columns = useMemo(() => {
    const open = (kind: AccountAction, supplier: SafeSupplierSummary) => onOpen({ kind, supplier })
    return [...factColumns(t), accountActionColumn(t, ACTION_LABELS, { canUpdate, canPay, canDisable }, open)]
  }, [t, canUpdate, canPay, canDisable, onOpen])
  // Has to come after `useMemo`, or the number of hooks would change when the list becomes empty.
  if (suppliers.length === 0) return <NoSuppliers isNarrowed={isNarrowed} />
  return <RecordTable rowHeight={ROW_HEIGHT} minWidth={TABLE_MIN_WIDTH} rows={suppliers} columns={columns} />
}

/**
 * The facts about a supplier, without actions. The name column has no width of its own, unlike the
 * others. Being a `const`, this can be used further up only because the call happens at render
 * time, when the module has finished loading.
 */
const factColumns = (t: (label: Label) => string): Column<SafeSupplierSummary>[] => [
  { title: t(common.name), className: 'font-medium', cell: ({ name }) => name },
  { title: t(common.phone), kind: 'code', width: 148, cell: ({ phone }) => phone || '—' },
  { title: t(common.email), width: '17%', cell: ({ email }) => email || '—' },
  { title: t(common.balance), kind: 'money', width: '14%', cell: ({ balance }) => formatMoney(balance) },
  {
    title: t(common.status),
    kind: 'center',
    width: 84,
    cell: ({ isActive }) => <ActiveBadge isActive={isActive} />,
  },
]
