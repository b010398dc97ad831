/*
 * Draws stock items as a table, one row for each product. The columns are built at each render,
 * since their titles depend on the language and the last one on whether a receive handler was
 * given. The table holds no state: a click hands the row's item to the parent.
 */
import type { SafeStockItemSummary } from '#contract/inventory.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { inventory, statusLabels } from './inventory-labels.ts'
import { Valuation } from './valuation.tsx'

/**
 * Goods that expire soon have no tone here, since that is no status. They are marked in the expiry
 * column.
 */
const TONES = { ok: 'good', low: 'warn', out: 'bad', expired: 'bad', damaged: 'bad' } as const

interface StockTableProps {
  readonly items: readonly SafeStockItemSummary[]
  /** Absent for a user who may not receive stock. */
  readonly onReceive: ((item: SafeStockItemSummary) => void) | undefined
}

export function StockTable({ items, onReceive }: StockTableProps) {
  const t = useT()
  const columns: Column<SafeStockItemSummary>[] = [
    { title: t(common.sku), kind: 'code', className: 'min-w-28', cell: item => item.sku },
    {
      title: t(common.product),
      className: 'min-w-40 wrap-anywhere',
      // The name may be written in another direction than the page's language.
      cell: item => <OwnDirection>{item.name}</OwnDirection>,
    },
    { title: t(inventory.onHand), kind: 'quantity', cell: item => item.quantityOnHand },
    { title: t(inventory.min), kind: 'numeric', cell: item => item.minStock },
    { title: t(inventory.valuation), kind: 'money', cell: item => <Valuation value={item.valuation} /> },
    {
      title: t(inventory.nearestExpiry),
      kind: 'date',
      // The quantity decides on the warning, not the date: with 3 pieces expiring soon the date is
      // marked, with 0 it stays plain. Without a date there is a dash.
      cell: ({ nearestExpiry, expiringSoonQuantity }) => (
        <span className={expiringSoonQuantity > 0 ? 'font-semibold text-warn' : undefined}>
          {nearestExpiry ? formatDate(nearestExpiry) : '—'}
        </span>
      ),
    },
    {
      title: t(common.status),
      kind: 'status',
      cell: ({ status }) => <Badge tone={TONES[status]}>{t(statusLabels[status])}</Badge>,
    },
  ]
  // Without a handler the whole column is left out, so no button is shown that does nothing.
  if (onReceive)
    columns.push({
      title: t(common.actions),
      isTitleHidden: true,
      kind: 'actions',
      cell: item => (
        <Button size="small" onClick={() => onReceive(item)}>
          {t(common.actions)}
        </Button>
      ),
    })
  // The rows need an id of their own, and the product's serves as one.
  const rows = items.map(item => ({ ...item, id: item.productId }))
  return <RecordTable className="[&_:is(td,th)]:px-2.5" columns={columns} rows={rows} />
}
