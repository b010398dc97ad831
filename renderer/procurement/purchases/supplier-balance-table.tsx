/*
 * Lists suppliers with their balances and offers payment to those that are owed something. The pay
 * button reports a SupplierTask to onOpen and leaves the payment itself to the caller. An empty
 * list is replaced by NoSuppliers, so the table is rendered with at least one row.
 */
import { Wallet } from 'lucide-react'
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { NoSuppliers } from '../suppliers/no-suppliers.tsx'

export interface SupplierTask {
  readonly kind: 'pay-supplier'
  readonly supplier: SafeSupplierSummary
}

interface SupplierBalanceTableProps {
  readonly suppliers: readonly SafeSupplierSummary[]
  readonly canPay: boolean
  readonly onOpen: (task: SupplierTask) => void
}

const ROW_HEIGHT = 44

/** What the shop owes each supplier. The list has no pages, so only the rows in view are rendered. */
export function SupplierBalanceTable({ suppliers, canPay, onOpen }: SupplierBalanceTableProps) {
  const t = useT()
  // Keeps the same columns between renders until the language function, the permission or the
  // handler changes. The suppliers aren't a dependency, because a cell receives its supplier as an
  // argument.
  const columns = useMemo(
    (): Column<SafeSupplierSummary>[] => [
      { title: t(common.name), className: 'font-medium', cell: ({ name }) => name },
      { title: t(common.phone), kind: 'code', width: '25%', cell: ({ phone }) => phone || '—' },
      { title: t(common.balance), kind: 'money', width: '20%', cell: ({ balance }) => formatMoney(balance) },
      {
        title: t(common.actions),
        kind: 'actions',
        width: 120,
        // A balance of 0 or below yields false, which React renders as an empty cell.
        cell: supplier =>
          canPay &&
          supplier.balance > 0 && (
            <Button
              size="small"
              aria-label={`${t(common.pay)} ${supplier.name}`}
              onClick={() => onOpen({ kind: 'pay-supplier', supplier })}
            >
              <Wallet />
              {t(common.pay)}
            </Button>
          ),
      },
    ],
    [t, canPay, onOpen],
  )
  // Has to stay below the hooks: React needs them to run in the same order whether the list is
  // empty or not.
  if (suppliers.length === 0) return <NoSuppliers />
  return <RecordTable rowHeight={ROW_HEIGHT} rows={suppliers} columns={columns} />
}
