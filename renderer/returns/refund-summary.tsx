/*
 * Shows how a sale was paid and how much goes back by which method. The quote supplies the
 * payments, the total and what is owed; refundTenders splits the refund over the methods, in
 * cents, and the result is turned back for display. Nothing is stored or sent from here. A warning
 * follows when cash is to be handed back but the quote says it is in no shift.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { refundTenders } from '#common/refund-tenders.ts'
import type { SaleRefundMethod, SaleReturnQuote } from '#contract/sale-corrections.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Fact } from '#renderer/ui/fact.tsx'
import { useT } from '#renderer/ui/language.ts'
import { returnsLabels } from './returns-labels.ts'

/**
 * Keyed by payment method. The box shown after a return uses it too, so both word a refund alike.
 */
export const HAND_BACK = {
  cash: returnsLabels.handBackCash,
  card: returnsLabels.handBackCard,
  credit: returnsLabels.handBackCredit,
}
/**
 * The same keys as above, worded for money that came in: credit reads as on account.
 */
const PAID = { cash: common.cash, card: common.card, credit: payment.onAccount }

interface RefundSummaryProps {
  /** The last one; its amounts are hidden while another is awaited. */
  readonly quote: SaleReturnQuote | undefined
  /**
   * False puts a dash in place of each refund amount, while the quote's payments stay visible.
   */
  readonly isCurrent: boolean
  readonly method: SaleRefundMethod
}

/** How the sale was paid, and what this return gives back. */
export function RefundSummary({ quote, isCurrent, method }: RefundSummaryProps) {
  const t = useT()
  // The no-break space keeps a method and its amount on one line. Without a quote this is
  // undefined, and without payments it joins to an empty text; both end up as a dash.
  const paid = quote?.paid.map(({ method, amount }) => `${t(PAID[method])}:\u00a0${formatMoney(amount)}`)
  // Without a quote both amounts go in as 0, and any rows that come back show a dash rather than
  // money.
  const refunds = refundTenders(toCents(quote?.total ?? 0), method, toCents(quote?.owed ?? 0))
  return (
    <>
      <dl className="grid gap-4 rounded-medium bg-sunken px-4 py-3 tabular-nums sm:grid-cols-[1fr_15rem]">
        <Fact label={t(returnsLabels.paid)}>{paid?.join(' · ') || '—'}</Fact>
        <div className="flex flex-col gap-3">
          {refunds.map(({ method, amountCents }) => (
            <Fact key={method} label={t(HAND_BACK[method])}>
              <bdi className="text-large font-semibold">
                {quote && isCurrent ? formatMoney(fromCents(amountCents)) : '—'}
              </bdi>
            </Fact>
          ))}
        </div>
      </dl>
      {quote?.isInShift === false && refunds.some(({ method }) => method === 'cash') && (
        <Alert tone="warn">{t(returnsLabels.cashInNoShift)}</Alert>
      )}
    </>
  )
}
