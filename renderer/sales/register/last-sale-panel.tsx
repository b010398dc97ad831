import { CircleCheck } from 'lucide-react'
import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { ReprintButton } from '#renderer/documents/reprint-button.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { openInvoiceInSection } from '../cart/pending-invoice.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from '../payment/payment-labels.ts'
import { focusBarcode } from './register-fields.ts'
import { register } from './register-labels.ts'

interface LastSalePanelProps {
  /** Undefined after Clear, or after the screen was left: then only the sale's id is known. */
  readonly sale: SafeSaleSummary | undefined
  readonly canPrint: boolean
  /** Absent for a user who may see no previews. */
  readonly onPreview?: (saleId: string) => void
  readonly showError: (message: string) => void
}

export function LastSalePanel({ sale, canPrint, onPreview, showError }: LastSalePanelProps) {
  const t = useT()
  const saleId = useRegisterStore(cart => cart.lastCompletedSaleId)
  if (!saleId) return null
  return (
    <div className="flex shrink-0 flex-wrap items-center gap-x-4 gap-y-1 rounded-medium bg-good-soft py-1.5 ps-3.5 pe-1.5 text-good">
      <p role="status" className="flex min-w-48 flex-1 items-center gap-2.5">
        <CircleCheck className="size-4.5 shrink-0" aria-hidden />
        {sale ? (
          <span>
            {t(register.saleCompleted)}
            <bdi className="font-semibold tabular-nums">{formatMoney(sale.total)}</bdi>
            {t(register.ofInvoice)}
            <bdi className="whitespace-nowrap">{sale.invoiceNumber ?? '—'}</bdi>
          </span>
        ) : (
          t(register.lastReceipt)
        )}
      </p>
      {/* the cashier counts out the change after the payment dialog has closed */}
      {sale && sale.change > 0 && (
        <p className="font-semibold">
          {t(payment.changeLabel)} <bdi className="text-large tabular-nums">{formatMoney(sale.change)}</bdi>
        </p>
      )}
      <div className="ms-auto flex gap-1.5">
        <Button size="small" onClick={() => openInvoiceInSection(saleId)}>
          {t(register.viewInvoice)}
        </Button>
        {onPreview && (
          <Button size="small" onClick={() => onPreview(saleId)}>
            {t(common.preview)}
          </Button>
        )}
        {canPrint && (
          <ReprintButton key={saleId} saleId={saleId} onPress={focusBarcode} showError={showError} />
        )}
      </div>
    </div>
  )
}
