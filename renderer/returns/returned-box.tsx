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
  const method = note.payments[0]?.method ?? 'cash'
  return (
    <LastSaleBox saleId={note.id} change={0} printLabel={returnsLabels.printNote} {...actions}>
      {t(returnsLabels.returned)} <bdi className="whitespace-nowrap">{note.invoiceNumber}</bdi>.{' '}
      {t(HAND_BACK[method])}: <bdi className="font-semibold tabular-nums">{formatMoney(note.total)}</bdi>
    </LastSaleBox>
  )
}
