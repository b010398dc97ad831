const money = new Intl.NumberFormat('en-GB', { minimumFractionDigits: 2, maximumFractionDigits: 2 })

/** Latin digits in both languages. Rounds the decimal text: 1.005 shows as 1.01. */
export const formatMoney = (amount: number): string => money.format(amount)

/** With its sign, which an amount above zero has too. */
export const formatDifference = (amount: number): string => `${amount > 0 ? '+' : ''}${formatMoney(amount)}`
