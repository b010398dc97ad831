/*
 * Draws one page of e-invoices as a table and passes the id of an opened row to the parent. Each
 * column derives its cell from the row alone, with a substitute where a number or total is
 * missing. The status column combines several fields into badges.
 */
import { formatMoney } from '#common/format-money.ts'
import type { ZatcaMonitorRow } from '#contract/zatca-monitor.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { docLabel, FILTERS, when } from './monitor-texts.ts'

/**
 * Keyed by plain strings, so a lookup can miss; StatusBadges has a fallback for that. 'submitted'
 * and 'pending' look the same on purpose of the shared label.
 */
const STATUS: Readonly<Record<string, { label: string; tone: Tone }>> = {
  accepted: { label: FILTERS.accepted, tone: 'good' },
  submitted: { label: FILTERS.pending, tone: 'warn' },
  pending: { label: FILTERS.pending, tone: 'warn' },
  rejected: { label: FILTERS.rejected, tone: 'bad' },
  failed: { label: FILTERS.failed, tone: 'bad' },
}

interface MonitorTableProps {
  readonly rows: readonly ZatcaMonitorRow[]
  readonly onOpen: (id: string) => void
}

export const MonitorTable = ({ rows, onOpen }: MonitorTableProps) => (
  <RecordTable
    className="[&_tr:last-child_td]:border-b-0"
    rows={rows}
    columns={[
      {
        title: 'الفاتورة',
        className: 'font-medium whitespace-nowrap tabular-nums',
        onOpen: ({ id }) => onOpen(id),
        // Without an invoice number, the first eight characters of the sale's id identify the row.
        cell: ({ invoiceNumber, saleId }) => <bdi>{invoiceNumber ?? saleId.slice(0, 8)}</bdi>,
      },
      { title: 'النوع', cell: docLabel },
      { title: 'التاريخ', className: 'text-quiet tabular-nums', cell: ({ issuedAt }) => when(issuedAt) },
      {
        title: 'الإجمالي',
        kind: 'money',
        // 12345 cents are formatted as 123.45. Null is tested first because null / 100 is 0 and
        // would pass for a real total of zero.
        cell: ({ totalCents }) => (totalCents === null ? '—' : formatMoney(totalCents / 100)),
      },
      { title: 'الحالة', kind: 'status', cell: row => <StatusBadges {...row} /> },
      { title: 'المحاولات', kind: 'numeric', cell: ({ attempts }) => attempts },
    ]}
  />
)

const UNDELIVERABLE = { label: 'تعذّر إرسالها', tone: 'bad' } as const

function StatusBadges({ status, undeliverable, warnings, errors }: ZatcaMonitorRow) {
  // Undeliverable replaces the badge of the status, whatever that is.
  const known = undeliverable ? UNDELIVERABLE : STATUS[status]
  // A status that has no entry is shown as its raw name in a neutral tone.
  const { label, tone } = known ?? { label: status, tone: 'neutral' }
  return (
    <span className="flex flex-wrap gap-1">
      <Badge tone={tone}>{label}</Badge>
      {warnings > 0 && <Badge tone="warn">{`${warnings} تحذير`}</Badge>}
      {errors > 0 && status !== 'accepted' && <Badge tone="bad">{`${errors} خطأ`}</Badge>}
    </span>
  )
}
