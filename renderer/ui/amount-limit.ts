import { MAX_AMOUNT } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import type { Label } from './language.ts'

/** The error under a field whose amount no request would take. */
export const amountOutOfRange: Label = {
  en: `Enter an amount from 0 to ${formatMoney(MAX_AMOUNT)}.`,
  ar: `أدخل مبلغاً من 0 إلى ${formatMoney(MAX_AMOUNT)}.`,
}

export const isAmountInRange = (amount: number): boolean => amount >= 0 && amount <= MAX_AMOUNT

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
