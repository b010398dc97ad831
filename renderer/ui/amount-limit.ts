import { LARGEST_AMOUNT } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import type { Label } from './language.ts'

/** The error under a field whose amount no request would take. */
export const amountOutOfRange: Label = {
  en: `Enter an amount from 0 to ${formatMoney(LARGEST_AMOUNT)}.`,
  ar: `أدخل مبلغاً من 0 إلى ${formatMoney(LARGEST_AMOUNT)}.`,
}

export const isAmountInRange = (amount: number): boolean => amount >= 0 && amount <= LARGEST_AMOUNT
