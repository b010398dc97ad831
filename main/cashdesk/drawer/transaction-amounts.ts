import { toCents } from '#common/decimal.ts'
import { roundRatio } from '#common/round-ratio.ts'
import type { CashTransactionKind, RecordCashTransactionInput } from '#contract/cash.ts'
import { refusal } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'

// an adjustment is stored with its own sign
const SIGN_OF: Record<CashTransactionKind, 1 | -1> = {
  deposit: 1,
  income: 1,
  withdrawal: -1,
  expense: -1,
  adjustment: 1,
}

/** What a stored transaction did to the drawer. An expense is paid out with its VAT. */
export const transactionSignedAmountCents = (kind: CashTransactionKind, amountCents: number): number =>
  SIGN_OF[kind] * amountCents

/** Checks the amounts of a requested transaction, and returns them as they are stored. */
export function checkTransactionAmounts(input: RecordCashTransactionInput) {
  const { kind, amount, taxAmount = 0, vatRecoveryBps } = input
  const amountCents = toCents(amount)
  if (amountCents === 0) throw refusal(cashMessages.cashAmountZero)
  if (amountCents < 0 && kind !== 'adjustment') throw refusal(cashMessages.cashAmountNegative)

  const taxCents = toCents(taxAmount)
  if (taxCents > 0 && (kind !== 'expense' || taxCents > amountCents || vatRecoveryBps === undefined))
    throw refusal(cashMessages.expenseTax)
  return { amountCents, taxCents, recoverableTaxCents: roundRatio(taxCents, vatRecoveryBps ?? 0, 10_000) }
}
