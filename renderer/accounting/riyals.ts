import { fromCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'

/** The books keep whole halalas; the page shows riyals. */
export const moneyOf = (cents: number): string => formatMoney(fromCents(cents))

export const moneyOrBlank = (cents = 0): string => (cents === 0 ? '' : moneyOf(cents))
