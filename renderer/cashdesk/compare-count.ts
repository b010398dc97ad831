import { fromCents, toCents } from '#common/decimal.ts'
import { typedAmount } from '#renderer/ui/amount-limit.ts'

/** A count against what should be there, to the cent. A text that is no amount counts as 0. */
export function compareCount(countedText: string, expected: number) {
  const countedCents = toCents(typedAmount(countedText) ?? 0)
  return { counted: fromCents(countedCents), difference: fromCents(countedCents - toCents(expected)) }
}
