import { calculateChange } from '#common/cart-totals.ts'
import { toCents } from '#common/decimal.ts'
import { settlementCents } from '#common/settlement.ts'
import { sumOf } from '#common/sum-of.ts'
import type { CompleteSaleInput, PaymentInput } from '#contract/sales.ts'
import type { Handled } from '#main/runtime/index.ts'
import type { NewPayment } from '../records/write-document.ts'

type Tender = Handled<PaymentInput, 'method' | 'amount' | 'reference'>

/** How the tenders cover a sale's total. */
export interface PaidAmounts {
  readonly payments: readonly NewPayment[]
  /** All tenders, "credit" included. */
  readonly amountPaidCents: number
  /** What cash and card leave of the total. It goes on the account, whatever a "credit" tender says. */
  readonly unpaidCents: number
  /** A credit sale gives no change. */
  readonly changeCents: number
}

export function paidAmounts(
  input: Pick<CompleteSaleInput, 'saleType' | 'payments'>,
  totalCents: number,
): PaidAmounts {
  const payments = input.payments.map(({ method, amount, reference }: Tender) => ({
    method,
    amountCents: toCents(amount),
    reference: reference ?? null,
  }))
  const { receivedCents, onAccountCents } = settlementCents(totalCents, payments)
  return {
    payments,
    amountPaidCents: sumOf(payments, payment => payment.amountCents),
    unpaidCents: onAccountCents,
    changeCents: input.saleType === 'cash' ? calculateChange(totalCents, receivedCents) : 0,
  }
}
