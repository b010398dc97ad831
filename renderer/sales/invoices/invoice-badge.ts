import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { Tone } from '#renderer/ui/badge.tsx'
import type { Label } from '#renderer/ui/language.ts'
import { invoices, paymentMethodLabel } from './invoice-labels.ts'

type Paid = Pick<SafeSaleSummary, 'kind' | 'saleType' | 'payments'>

/** The one badge of a document in the list: its kind or, for a sale, how it was paid. */
export function invoiceBadge({ kind, saleType, payments }: Paid): { label: Label; tone: Tone } {
  if (kind === 'return') return { label: invoices.return, tone: 'bad' }
  if (kind === 'debit') return { label: invoices.debitNote, tone: 'accent' }
  if (saleType === 'credit') return { label: paymentMethodLabel.credit, tone: 'warn' }
  // a card sale has the sale type "cash" too
  return { label: paymentMethodLabel[payments[0]?.method ?? 'cash'], tone: 'neutral' }
}
