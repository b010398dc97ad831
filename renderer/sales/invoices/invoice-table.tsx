/*
 * Renders the given sales documents as a table: number and completion time, customer with line
 * count and cashier, a badge for the type, and the total. A column for the e-invoice state joins
 * them only when at least one row has that state, null included. Clicking an invoice number hands
 * the whole row to the caller through onOpen; nothing is loaded or kept here.
 */
import { memo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { RowButton } from '#renderer/ui/data-table.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { invoices, paymentMethodLabel } from './invoice-labels.ts'
import type { ShownInvoice } from './with-e-invoices.ts'
import { ZatcaStatusBadge } from './zatca-status-badge.tsx'

interface InvoiceTableProps {
  readonly sales: readonly ShownInvoice[]
  /**
   * Memo compares props by identity, so both the rows and this function must stay the same objects
   * between renders, or the table renders again each time.
   */
  readonly onOpen: (sale: ShownInvoice) => void
}

/** One page of documents. Memoized, so that typing in the search doesn't re-render it. */
export const InvoiceTable = memo(function InvoiceTable({ sales, onOpen }: InvoiceTableProps) {
  const t = useT()
  // Kept apart from the other columns because it is left out when the state of no row is known.
  const eInvoiceColumn: Column<ShownInvoice> = {
    title: t(invoices.eInvoice),
    kind: 'status',
    // Only undefined leaves the cell empty. Null goes on to the badge, which shows it as local
    // only, so a plain truthiness test would lose that case.
    cell: ({ eInvoice }) => eInvoice !== undefined && <ZatcaStatusBadge eInvoice={eInvoice} />,
  }
  return (
    <RecordTable
      minWidth={600}
      rows={sales}
      columns={[
        {
          title: t(common.invoice),
          className: 'whitespace-nowrap tabular-nums',
          cell: sale => (
            <>
              <RowButton className="font-medium" onClick={() => onOpen(sale)}>
                <bdi>{sale.invoiceNumber ?? '—'}</bdi>
              </RowButton>
              <span className="block text-small text-quiet">
                <bdi>{formatOptionalTime(sale.completedAt)}</bdi>
              </span>
            </>
          ),
        },
        {
          title: t(common.customer),
          // takes the width that the other columns leave, and no more for a long name
          className: 'w-full max-w-0',
          // Counts lines, not quantities: one line of five pieces reads as 1 item.
          cell: ({ customer, lines, cashier }) => (
            <>
              <CutText>{customer?.name ?? t(invoices.walkIn)}</CutText>
              <span className="block truncate text-small text-quiet">
                {lines.length} {t(lines.length === 1 ? invoices.item : invoices.items)} ·{' '}
                <bdi>{cashier.displayName}</bdi>
              </span>
            </>
          ),
        },
        {
          title: t(common.type),
          kind: 'status',
          cell(sale) {
            const { label, tone } = invoiceBadge(sale)
            return <Badge tone={tone}>{t(label)}</Badge>
          },
        },
        ...(sales.some(({ eInvoice }) => eInvoice !== undefined) ? [eInvoiceColumn] : []),
        {
          title: t(common.total),
          kind: 'money',
          className: 'min-w-32',
          cell: ({ total }) => formatMoney(total),
        },
      ]}
    />
  )
})

type Paid = Pick<SafeSaleSummary, 'kind' | 'saleType' | 'payments'>

/** The one badge of a document in the list: its kind or, for a sale, how it was paid. */
function invoiceBadge({ kind, saleType, payments }: Paid): { label: Label; tone: Tone } {
  // The kind comes before the payment, so a return of a credit sale is marked as a return.
  if (kind === 'return') return { label: invoices.return, tone: 'bad' }
  if (kind === 'debit') return { label: invoices.debitNote, tone: 'accent' }
  // Must come before the look at the payments: enteredPayment puts the part paid first, so a
  // credit sale with 10.10 by card and 27.20 on account would otherwise be labelled by its card
  // payment.
  if (saleType === 'credit') return { label: paymentMethodLabel.credit, tone: 'warn' }
  // a card sale has the sale type "cash" too
  return { label: paymentMethodLabel[payments[0]?.method ?? 'cash'], tone: 'neutral' }
}
