/*
 * Maps an e-invoice state to a coloured badge. Null means that there is none and reads as local
 * only; a status other than accepted or submitted falls through to the failed badge.
 */
import type { EInvoiceState } from '#contract/sales.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { useT } from '#renderer/ui/language.ts'
import { invoices } from './invoice-labels.ts'

export function ZatcaStatusBadge({ eInvoice }: { readonly eInvoice: EInvoiceState | null }) {
  const t = useT()
  if (!eInvoice) return <Badge>{t(invoices.localOnly)}</Badge>
  if (eInvoice.status === 'accepted') return <Badge tone="good">{t(invoices.zatcaAccepted)}</Badge>
  if (eInvoice.status === 'submitted') return <Badge tone="warn">{t(invoices.zatcaSubmitted)}</Badge>
  return <Badge tone="bad">{t(invoices.zatcaFailed)}</Badge>
}
