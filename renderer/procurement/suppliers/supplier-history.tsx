/*
 * Lists a supplier's documents in a table with their amounts, or an empty state when there are
 * none. If the caller passes `onReturn`, a further column offers a return on each purchase and
 * hands back its id; fetching the purchase and entering the return are up to the caller.
 */
import { Undo2 } from 'lucide-react'
import { formatMoney } from '#common/format-money.ts'
import type { SupplierPurchaseHistoryItem } from '#contract/supplier-accounts.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ListCard } from '#renderer/ui/page.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { purchases } from '../purchase-labels.ts'

interface SupplierHistoryProps {
  readonly documents: readonly SupplierPurchaseHistoryItem[]
  /** Absent for a user who may not return goods. */
  readonly onReturn?: (purchaseId: string) => void
}

/**
 * Indexed by a document's `kind`, so a new kind needs its label here.
 */
const KIND_LABELS = { purchase: purchases.kindPurchase, return: purchases.kindReturn }

/** A supplier's purchases and returns. */
export function SupplierHistory({ documents, onReturn }: SupplierHistoryProps) {
  const t = useT()
  // Built anew on each render, which is why the `push` below can't add the actions column twice. A
  // document without an invoice number shows a dash.
  const columns: Column<SupplierPurchaseHistoryItem>[] = [
    { title: t(common.invoice), kind: 'code', cell: ({ invoiceNumber }) => invoiceNumber ?? '—' },
    { title: t(common.kind), cell: ({ kind }) => t(KIND_LABELS[kind]) },
    { title: t(common.total), kind: 'money', cell: ({ total }) => formatMoney(total) },
    { title: t(common.paid), kind: 'money', cell: ({ amountPaid }) => formatMoney(amountPaid) },
    { title: t(common.due), kind: 'money', cell: ({ balanceDue }) => formatMoney(balanceDue) },
    { title: t(common.date), kind: 'date', cell: ({ completedAt }) => formatOptionalTime(completedAt) },
  ]
  // Leaving the column out altogether spares a user without this right an empty column.
  if (onReturn)
    columns.push({
      title: t(common.actions),
      kind: 'actions',
      // A return can't itself be returned: its row yields `false`, which React draws as nothing.
      // The label includes the invoice number because the icon looks the same in every row, and a
      // screen reader would otherwise read out identical buttons.
      cell: ({ id, kind, invoiceNumber }) =>
        kind === 'purchase' && (
          <IconButton
            label={`${t(purchases.purchaseReturn)} ${invoiceNumber ?? ''}`}
            hint={t(purchases.purchaseReturn)}
            onClick={() => onReturn(id)}
          >
            <Undo2 />
          </IconButton>
        ),
    })
  return (
    <ListCard>
      {documents.length > 0 ? (
        <RecordTable className="[&_td]:h-11 [&_td]:py-0" rows={documents} columns={columns} />
      ) : (
        <EmptyState title={t(purchases.noPurchases)} />
      )}
    </ListCard>
  )
}
