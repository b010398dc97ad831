/*
 * Writes numbers with a fixed count of decimals by scaling them to a whole BigInt and placing the
 * point in its digits, which avoids binary rounding.
 */
import { decimalToScaledBigInt } from '#common/decimal.ts'

/** Rounds the number as it is written, halves away from zero: 1.005 gives 1.01, where `toFixed` gives 1.00. */
export function toFixedHalfUp(value: number, decimals: number): string {
  if (!Number.isFinite(value)) throw new RangeError(`toFixedHalfUp: expected finite number, got ${value}`)
  const scaled = decimalToScaledBigInt(value, decimals)
  // The padding guarantees a digit before the point: 0.05 with 2 decimals is 5, padded to "005",
  // and becomes "0.05".
  const digits = String(scaled < 0n ? -scaled : scaled).padStart(decimals + 1, '0')
  const unsigned = decimals === 0 ? digits : `${digits.slice(0, -decimals)}.${digits.slice(-decimals)}`
  return scaled < 0n ? `-${unsigned}` : unsigned
}

export const formatMoneyHalfUp = (value: number): string => toFixedHalfUp(value, 2)
export const formatQuantity = (value: number): string => toFixedHalfUp(value, 6)

export function formatAmount(amount: number | string): string {
  const value = typeof amount === 'string' ? Number.parseFloat(amount) : amount
  // Checked here too, so that the message quotes the text received and not NaN.
  if (!Number.isFinite(value)) throw new RangeError(`formatAmount: expected finite number, got ${amount}`)
  return formatMoneyHalfUp(value)
}
