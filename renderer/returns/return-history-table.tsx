/*
 * Lists past returns of sales and purchases as a table, or shows a hint on how to make one when
 * there are none. It works from its props alone: the rows arrive loaded and filtered, and each
 * column picks what it needs from a row. Badge colour and wording follow from the kind of the
 * return.
 */
import { Undo2 } from 'lucide-react'
import { memo } from 'react'
import { builtInName } from '#common/built-in-names.ts'
import { formatMoney } from '#common/format-money.ts'
import type { ReturnRecordSummary } from '#contract/returns.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { returnsLabels } from './returns-labels.ts'
import { NumberAndTime, SecondLine } from './two-line-cells.tsx'

/**
 * The keys are the kinds that a record can have, so a new kind needs an entry here before its
 * badge can be drawn. `as const` keeps the tones as literals, not plain strings.
 */
const KINDS = {
  sale: { label: returnsLabels.saleReturn, tone: 'accent' },
  purchase: { label: returnsLabels.purchaseReturn, tone: 'warn' },
} as const

interface ReturnHistoryTableProps {
  /**
   * Keep the same array between renders: memo compares by identity, so a fresh copy with equal
   * rows draws the table again.
   */
  readonly returns: readonly ReturnRecordSummary[]
  /**
   * Matters only for an empty list, where it is handed to EmptyState.
   */
  readonly isNarrowed: boolean
}

/** Two facts share a column, so that all eight fit a small window. */
export const ReturnHistoryTable = memo(function ReturnHistoryTable(props: ReturnHistoryTableProps) {
  const { returns, isNarrowed } = props
  const t = useT()
  // Stands after useT, since hooks must run in the same order on each render, with or without
  // rows.
  if (returns.length === 0)
    return (
      <EmptyState
        icon={<Undo2 />}
        title={t(returnsLabels.noReturns)}
        hint={t(returnsLabels.howToReturn)}
        isNarrowed={isNarrowed}
      />
    )
  return (
    <RecordTable
      minWidth={640}
      rows={returns}
      columns={[
        {
          title: `${t(returnsLabels.returnInvoice)} · ${t(common.date)}`,
          cell: ({ invoiceNumber, completedAt }) => (
            <NumberAndTime number={invoiceNumber} time={completedAt} />
          ),
        },
        {
          title: `${t(common.kind)} · ${t(common.original)}`,
          kind: 'status',
          className: 'tabular-nums',
          // A record without an original invoice shows a dash, which keeps its second line in
          // place.
          cell: ({ kind, originalInvoiceNumber }) => (
            <>
              <Badge tone={KINDS[kind].tone}>{t(KINDS[kind].label)}</Badge>
              <SecondLine>{originalInvoiceNumber ?? '—'}</SecondLine>
            </>
          ),
        },
        {
          title: `${t(returnsLabels.party)} · ${t(returnsLabels.actor)}`,
          className: 'w-1/2 max-w-0',
          // This column and the reason ask for half the width each. The maximum of 0 stops a long
          // text from widening its column, so CutText has an edge to cut at.
          cell: ({ partyName, actorName }) => (
            <>
              <CutText>{builtInName(partyName, t)}</CutText>
              <SecondLine>{actorName}</SecondLine>
            </>
          ),
        },
        {
          title: t(common.reason),
          className: 'w-1/2 max-w-0',
          // `||` and not `??`, so an empty reason gets the dash as well as a missing one.
          cell: ({ reason }) => <CutText>{reason || '—'}</CutText>,
        },
        { title: t(common.total), kind: 'money', cell: ({ total }) => formatMoney(total) },
      ]}
    />
  )
})
