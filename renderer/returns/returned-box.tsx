import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { type LastSaleActions, LastSaleBox } from '#renderer/sales/payment/last-sale-box.tsx'
import { useT } from '#renderer/ui/language.ts'
import { HAND_BACK } from './refund-summary.tsx'
import { returnsLabels } from './returns-labels.ts'

interface ReturnedBoxProps extends LastSaleActions {
  /** The credit note of the return just made. */
  readonly note: SafeSaleSummary
}

/** What is left to do after a return: to hand the money back, and to print the credit note. */
export function ReturnedBox({ note, ...actions }: ReturnedBoxProps) {
  const t = useT()
  return (
    <LastSaleBox saleId={note.id} change={0} printLabel={returnsLabels.printNote} {...actions}>
      {t(returnsLabels.returned)} <bdi className="whitespace-nowrap">{note.invoiceNumber}</bdi>.{' '}
      {note.payments.map(({ id, method, amount }) => (
        <span key={id} className="me-3 inline-block">
          {t(HAND_BACK[method])}: <bdi className="font-semibold tabular-nums">{formatMoney(amount)}</bdi>
        </span>
      ))}
    </LastSaleBox>
  )
}
