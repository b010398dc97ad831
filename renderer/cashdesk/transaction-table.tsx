/*
 * Shows the transactions of one session in the order in which they are given, or a short text when
 * there are none. The columns are built by a function outside the component, from the translator
 * of the current render.
 */
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { CashTransactionSummary } from '#contract/cash.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { cash } from './cash-labels.ts'

/**
 * Virtualizing leaves some rows undrawn, and their space has to be reckoned from a known height.
 */
const ROW_HEIGHT = 40

/** A session's transactions, oldest first. Virtualized, because some shops leave a session open for months. */
export function TransactionTable({
  transactions,
}: {
  readonly transactions: readonly CashTransactionSummary[]
}) {
  const t = useT()
  // Keeps the same array between renders until t changes, so the table is not handed new columns
  // for nothing.
  const columns = useMemo(() => transactionColumns(t), [t])
  return (
    <Card className="overflow-hidden">
      {transactions.length > 0 ? (
        <RecordTable
          rowHeight={ROW_HEIGHT}
          minWidth={640}
          rows={transactions}
          columns={columns}
          className="-mb-px"
        />
      ) : (
        <p className="p-4 text-quiet">{t(cash.noTransactions)}</p>
      )}
    </Card>
  )
}

/**
 * Reference and actor have no width of their own and share what the other columns leave.
 */
const transactionColumns = (t: (label: Label) => string): Column<CashTransactionSummary>[] => [
  { title: t(common.kind), width: '15%', cell: ({ kind }) => t(cash[kind]) },
  { title: t(common.amount), kind: 'money', width: '14%', cell: ({ amount }) => formatMoney(amount) },
  {
    title: t(cash.signed),
    kind: 'money',
    width: '14%',
    // The sign comes with the record and is not worked out from the kind here.
    cell: ({ signedAmount }) => formatMoney(signedAmount),
  },
  { title: t(common.reference), cell: ({ reference }) => reference ?? '—' },
  { title: t(cash.actorName), cell: ({ actorName }) => actorName },
  { title: t(common.date), kind: 'date', width: 164, cell: ({ createdAt }) => formatDateTime(createdAt) },
]
