/*
 * Shows one document in a dialog: badges for its kind and e-invoice state, the facts of the sale,
 * its amounts, and notices where cash or syncing needs a word. The sale comes in complete and
 * nothing is loaded here. Everything but the sale is passed on to the buttons at the foot.
 */
import { formatMoney } from '#common/format-money.ts'
import { getRestaurantCashierNote } from '#contract/sale-notes.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { InvoiceActions, type InvoiceActionsProps } from './invoice-actions.tsx'
import { InvoiceAmounts } from './invoice-amounts.tsx'
import { documentKindLabel, invoices, paymentMethodLabel } from './invoice-labels.ts'
import type { ShownInvoice } from './with-e-invoices.ts'
import { ZatcaStatusBadge } from './zatca-status-badge.tsx'

interface InvoiceDetailDialogProps extends InvoiceActionsProps {
  readonly sale: ShownInvoice
}

/** One sales invoice, credit note or debit note. */
export function InvoiceDetailDialog({ sale, ...actions }: InvoiceDetailDialogProps) {
  const t = useT()
  // `eInvoice` has three states. Undefined shows neither badge nor notice; null shows the status
  // badge and the notice that the document is not synced yet; an object shows the badge, and its
  // invoice type if it has one. So the checks against undefined and null must stay apart.
  const { invoiceNumber, kind, templateLayout, invoiceKind, eInvoice } = sale
  // The dialog is held open, and a request to close it only calls `onClose`, so the parent has to
  // take it off the screen.
  return (
    <Dialog
      open
      size="large"
      onOpenChange={actions.onClose}
      title={`${t(invoices.invoice)} ${invoiceNumber ?? '—'}`}
      description={
        <span className="flex flex-wrap gap-1.5">
          <Badge tone={kind === 'return' ? 'bad' : 'accent'}>{t(documentKindLabel[kind])}</Badge>
          {eInvoice !== undefined && <ZatcaStatusBadge eInvoice={eInvoice} />}
          {eInvoice?.invoiceType && <Badge>{`ZATCA ${eInvoice.invoiceType}`}</Badge>}
          {templateLayout && (
            <Badge>{t(templateLayout === 'retail' ? invoices.retail : invoices.cafe)}</Badge>
          )}
          {invoiceKind && (
            <Badge>{t(invoiceKind === 'standard' ? invoices.standard : invoices.simplified)}</Badge>
          )}
        </span>
      }
      footer={<InvoiceActions saleId={sale.id} {...actions} />}
    >
      <InvoiceFacts sale={sale} />
      <InvoiceAmounts sale={sale} />
      {sale.isCashOutsideShifts && (
        <p className="mt-4 text-small text-quiet">{t(invoices.cashOutsideShifts)}</p>
      )}
      {eInvoice === null && <p className="mt-4 text-small text-quiet">{t(invoices.notSynced)}</p>}
    </Dialog>
  )
}

function InvoiceFacts({ sale }: { readonly sale: ShownInvoice }) {
  const t = useT()
  const { customer, cashier, completedAt, payments, notes } = sale
  // Only what this finds in the notes is shown, under a label that calls it internal; when it
  // finds nothing the whole row is left out.
  const orderNote = getRestaurantCashierNote(notes)
  // The no-break space keeps a method and its amount on one line when the list wraps. A split
  // payment reads as two such parts with a dot between them; without payments the joined text is
  // empty and a dash takes its place.
  const tenders = payments.map(
    ({ method, amount }) => `${t(paymentMethodLabel[method])}:\u00a0${formatMoney(amount)}`,
  )
  return (
    <dl className="mb-4 grid grid-cols-2 gap-x-6 gap-y-4 tabular-nums md:grid-cols-[3fr_2fr_auto_3fr]">
      <Fact label={t(common.customer)}>
        <bdi>{customer?.name ?? t(invoices.walkIn)}</bdi>
      </Fact>
      <Fact label={t(invoices.cashier)}>
        <bdi>{cashier.displayName}</bdi>
      </Fact>
      <Fact label={t(common.date)}>
        <bdi>{formatOptionalTime(completedAt)}</bdi>
      </Fact>
      <Fact label={t(invoices.payments)}>{tenders.join(' · ') || '—'}</Fact>
      {orderNote && (
        <div className="col-span-full whitespace-pre-line">
          <Fact label={t(invoices.orderNote)}>
            <OwnDirection>{orderNote}</OwnDirection>
          </Fact>
        </div>
      )}
    </dl>
  )
}
