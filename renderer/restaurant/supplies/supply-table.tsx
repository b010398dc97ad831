/*
 * Shows the supplies as a table with unit, purchase price, stock and alert level, and marks those
 * that are running low.
 */
import { Pencil } from 'lucide-react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { supplies } from './supply-labels.ts'

interface SupplyTableProps {
  readonly rows: readonly SafeProductSummary[]
  /** Absent for a user who may not edit. */
  readonly onEdit?: (supply: SafeProductSummary) => void
}

export function SupplyTable({ rows, onEdit }: SupplyTableProps) {
  const t = useT()
  const columns: Column<SafeProductSummary>[] = [
    {
      title: t(supplies.supply),
      className: 'font-medium wrap-anywhere',
      // Isolates the name's direction, so an English name does not disturb the order of the text
      // around it on an Arabic page, or the other way round.
      cell: ({ name }) => <bdi>{name}</bdi>,
    },
    { title: t(common.unit), cell: ({ unit }) => <bdi>{unit.symbol || unit.name}</bdi> },
    { title: t(supplies.purchasePrice), kind: 'money', cell: supply => formatMoney(supply.purchasePrice) },
    { title: t(supplies.onHand), kind: 'quantity', cell: supply => <OnHand supply={supply} /> },
    { title: t(supplies.alertAt), kind: 'quantity', cell: ({ minStock }) => minStock || '—' },
  ]
  // Added last, and only with a handler, so a user who may not edit sees no empty column.
  if (onEdit)
    columns.push({
      title: t(common.actions),
      isTitleHidden: true,
      kind: 'actions',
      cell: supply => (
        <IconButton label={t(supplies.edit)} onClick={() => onEdit(supply)}>
          <Pencil />
        </IconButton>
      ),
    })
  return <RecordTable columns={columns} rows={rows} minWidth={560} />
}

function OnHand({ supply: { quantityOnHand, minStock } }: { readonly supply: SafeProductSummary }) {
  const t = useT()
  const direction = useDirection()
  // An alert level of 0 turns the mark off, even with nothing in stock. The level itself counts as
  // low: at 200, a stock of 200 is marked and 201 is not.
  const isLow = minStock > 0 && quantityOnHand <= minStock
  if (!isLow) return quantityOnHand
  // The phrase follows the page's direction while the number stays left to right, which keeps a
  // minus sign in front of its digits.
  return (
    <strong dir={direction} className="font-semibold text-bad">
      <bdi dir="ltr">{quantityOnHand}</bdi> — {t(supplies.low)}
    </strong>
  )
}
