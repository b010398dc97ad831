import { fromCents, toCents } from '#common/decimal.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'

/** The amount in a number field, 0 when it is empty; undefined when no request would take it. */
export function typedAmount(text: string): number | undefined {
  const amount = Number(text)
  return isAmountInRange(amount) ? amount : undefined
}

export function typedSignedAmount(text: string): number | undefined {
  if (!text.startsWith('-')) return typedAmount(text)
  const magnitude = typedAmount(text.slice(1))
  return magnitude && -magnitude
}

/** A count against what should be there, to the cent. A text that is no amount counts as 0. */
export function compareCount(countedText: string, expected: number) {
  const countedCents = toCents(typedAmount(countedText) ?? 0)
  return { counted: fromCents(countedCents), difference: fromCents(countedCents - toCents(expected)) }
}
