/*
 * Lists the sales or purchases that goods can go back from, with a button on each row to start the
 * return. Two thin tables supply only the columns in which the kinds differ and hand their other
 * props on to a shared one. That one puts the invoice in front, the total behind, and the button
 * last if the user may make such a return. The choice of a row goes back to the caller as the id
 * of the document.
 */
import { ReceiptText, Undo2 } from 'lucide-react'
import { formatMoney } from '#common/format-money.ts'
import type { ReturnablePurchaseSummary, ReturnableSaleSummary } from '#contract/returns.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { returnsLabels } from './returns-labels.ts'
import { NumberAndTime } from './two-line-cells.tsx'

/**
 * Generic over the row, so each table accepts only its own kind of summary.
 */
interface TableProps<Row> {
  readonly rows: readonly Row[]
  readonly isNarrowed: boolean
  /** Absent for a user who may not make this kind of return. */
  readonly onReturn: ((id: string) => void) | undefined
}

// takes the width that the other columns leave, and no more for a long name
const PARTY_WIDTH = 'w-full max-w-0'

/**
 * Adds the customer and the type of sale between the shared columns.
 */
export function ReturnableSalesTable(props: TableProps<ReturnableSaleSummary>) {
  const t = useT()
  return (
    <ReturnableTable
      {...props}
      ownColumns={[
        {
          title: t(common.customer),
          className: PARTY_WIDTH,
          // A sale without a customer is shown as a walk-in.
          cell: ({ customer }) => <CutText>{customer?.name ?? t(common.walkIn)}</CutText>,
        },
        { title: t(common.type), cell: ({ saleType }) => t(common[saleType]) },
      ]}
    />
  )
}

/**
 * Has one column of its own, the supplier, which is read without a fallback because a purchase is
 * typed as having one.
 */
export function ReturnablePurchasesTable(props: TableProps<ReturnablePurchaseSummary>) {
  const t = useT()
  return (
    <ReturnableTable
      {...props}
      ownColumns={[
        {
          title: t(common.supplier),
          className: PARTY_WIDTH,
          cell: ({ supplier }) => <CutText>{supplier.name}</CutText>,
        },
      ]}
    />
  )
}

/**
 * Row is limited to the two summaries, whose common fields (id, invoice number, time and total)
 * the shared columns read. Whatever differs has to come in through ownColumns.
 */
function ReturnableTable<Row extends ReturnableSaleSummary | ReturnablePurchaseSummary>(
  props: TableProps<Row> & { readonly ownColumns: readonly Column<Row>[] },
) {
  const t = useT()
  const { rows, isNarrowed, ownColumns, onReturn } = props
  if (rows.length === 0)
    return <EmptyState icon={<ReceiptText />} title={t(returnsLabels.noInvoices)} isNarrowed={isNarrowed} />
  // Built anew on each render, so the push below changes neither ownColumns nor an earlier
  // render's list.
  const columns: Column<Row>[] = [
    {
      title: `${t(common.invoice)} · ${t(common.date)}`,
      cell: ({ invoiceNumber, completedAt }) => <NumberAndTime number={invoiceNumber} time={completedAt} />,
    },
    ...ownColumns,
    { title: t(common.total), kind: 'money', cell: ({ total }) => formatMoney(total) },
  ]
  // Without a handler the whole column is left out, not just its buttons. It is pushed after the
  // total, which makes it the last one.
  if (onReturn)
    columns.push({
      title: t(common.actions),
      kind: 'actions',
      cell: ({ id }) => (
        <Button size="small" onClick={() => onReturn(id)}>
          <Undo2 />
          {t(returnsLabels.createReturn)}
        </Button>
      ),
    })
  return <RecordTable minWidth={600} rows={rows} columns={columns} />
}
