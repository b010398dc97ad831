/*
 * Works in whole cents, so that the difference can be compared with exactly 0.
 */
import { toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { ReconciliationView } from '#contract/accounting-results.ts'
import { typedSignedAmount } from '#renderer/ui/amount-limit.ts'

/** How far the ticked items explain the statement's balance, which is given as typed. */
export function reconciliationOf(
  { open, clearedBalanceCents }: ReconciliationView,
  ticked: ReadonlySet<string>,
  typedBalance: string,
) {
  const statementBalance = typedSignedAmount(typedBalance)
  const selectedCents = sumOf(open, ({ lineId, amountCents }) => (ticked.has(lineId) ? amountCents : 0))
  // With 150.00 typed, 10000 cents cleared and ticked lines of 7000 and -2000, it is 15000 - 10000
  // - 5000 = 0.
  const differenceCents = toCents(statementBalance ?? 0) - clearedBalanceCents - selectedCents
  // An empty or unusable balance counts as 0 above, so a difference of 0 alone would not prove
  // that anything was explained.
  const isExplained = typedBalance !== '' && statementBalance !== undefined && differenceCents === 0
  return { statementBalance, selectedCents, differenceCents, isExplained }
}
