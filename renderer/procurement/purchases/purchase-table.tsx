/*
 * Lists purchases and returns in one table and offers the tasks that fit each row. A click carries
 * out nothing here: it passes a PurchaseTask, the kind of task with its row, to onOpen, and the
 * caller decides what opens. The caller's two permission flags and the row's own balance and kind
 * decide which buttons appear. Memo skips a render while the props stay the same by reference.
 */
import { Printer, Undo2, Wallet } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { purchases as labels } from '../purchase-labels.ts'

export interface PurchaseTask {
  readonly kind: 'preview' | 'return' | 'pay'
  readonly purchase: SafePurchaseSummary
}

interface PurchaseTableProps {
  readonly purchases: readonly SafePurchaseSummary[]
  readonly canReturn: boolean
  readonly canPay: boolean
  /**
   * Part of memo's comparison: a caller that passes a new function at each render makes the whole
   * table render each time.
   */
  readonly onOpen: (task: PurchaseTask) => void
}

/** Purchases and their returns. */
export const PurchaseTable = memo(function PurchaseTable({
  purchases,
  canReturn,
  canPay,
  onOpen,
}: PurchaseTableProps) {
  const t = useT()
  // With both permissions, a purchase that has 50 due gets pay, return and preview; a return with
  // nothing due gets preview alone.
  function actions(purchase: SafePurchaseSummary) {
    // The label adds the invoice number to tell the same icon apart between rows for a screen
    // reader; the hint leaves it out.
    const action = (kind: PurchaseTask['kind'], label: Label, icon: ReactNode) => (
      <IconButton
        className="size-8!"
        label={`${t(label)} ${purchase.invoiceNumber ?? '—'}`}
        hint={t(label)}
        onClick={() => onOpen({ kind, purchase })}
      >
        {icon}
      </IconButton>
    )
    return (
      <div className="flex justify-end">
        {/* first, so that the button that every row has stays in line */}
        {canPay && purchase.balanceDue > 0 && action('pay', common.pay, <Wallet />)}
        {canReturn && purchase.kind === 'purchase' && action('return', labels.purchaseReturn, <Undo2 />)}
        {action('preview', common.preview, <Printer />)}
      </div>
    )
  }
  const columns: Column<SafePurchaseSummary>[] = [
    {
      title: t(common.invoice),
      kind: 'code',
      className: 'whitespace-nowrap',
      cell: ({ invoiceNumber }) => invoiceNumber ?? '—',
    },
    {
      title: t(common.supplier),
      className: 'w-full max-w-0 min-w-28 font-medium',
      // The column takes the spare width, while max-w-0 keeps a long name from widening the table;
      // the name is cut instead.
      cell: ({ supplier }) => <CutText>{supplier.name}</CutText>,
    },
    {
      title: t(common.kind),
      kind: 'status',
      cell: ({ kind }) =>
        kind === 'return' ? (
          <Badge tone="warn">{t(labels.kindReturn)}</Badge>
        ) : (
          <Badge tone="accent">{t(labels.kindPurchase)}</Badge>
        ),
    },
    { title: t(common.total), kind: 'money', cell: ({ total }) => formatMoney(total) },
    { title: t(common.paid), kind: 'money', cell: ({ amountPaid }) => formatMoney(amountPaid) },
    { title: t(common.balance), kind: 'money', cell: ({ balanceDue }) => formatMoney(balanceDue) },
    { title: t(common.actions), kind: 'actions', cell: actions },
  ]
  return <RecordTable className="[&_td]:py-1.5" rows={purchases} columns={columns} />
})
