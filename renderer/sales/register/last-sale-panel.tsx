import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { useT } from '#renderer/ui/language.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { type LastSaleActions, LastSaleBox } from '../payment/last-sale-box.tsx'
import { focusBarcode } from './register-fields.ts'
import { register } from './register-labels.ts'

interface LastSalePanelProps extends LastSaleActions {
  /** Undefined after Clear, or after the screen was left: then only the sale's id is known. */
  readonly sale: SafeSaleSummary | undefined
}

export function LastSalePanel({ sale, ...actions }: LastSalePanelProps) {
  const t = useT()
  const saleId = useRegisterStore(cart => cart.lastCompletedSaleId)
  const isUnanswered = useRegisterStore(cart => cart.unanswered !== null)
  // it would be taken for the sale that has no answer
  if (!saleId || isUnanswered) return null
  return (
    <LastSaleBox saleId={saleId} change={sale?.change ?? 0} onReprint={focusBarcode} {...actions}>
      {sale ? (
        <>
          {t(register.saleCompleted)}
          <bdi className="font-semibold tabular-nums">{formatMoney(sale.total)}</bdi>
          {t(register.ofInvoice)}
          <bdi className="whitespace-nowrap">{sale.invoiceNumber ?? '—'}</bdi>
        </>
      ) : (
        t(register.lastReceipt)
      )}
    </LastSaleBox>
  )
}
