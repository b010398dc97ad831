/** The largest price or sum, in riyals, that a request carries. */
export const MAX_AMOUNT = 999_999_999.99

/** An amount beyond what a number holds exactly. The request boundary answers it as a refusal. */
export class AmountTooLargeError extends RangeError {}

/** Scales the decimal digits, not the binary value, so 1.005 becomes 101 cents and not 100. */
export function decimalToScaledBigInt(amount: number, scale: number): bigint {
  if (!Number.isFinite(amount)) throw new RangeError('A finite decimal amount is required.')
  const [mantissa = '', exponent = '0'] = String(Math.abs(amount)).split('e')
  const [whole = '', fraction = ''] = mantissa.split('.')
  const digits = BigInt(whole + fraction)
  const shift = scale + Number(exponent) - fraction.length
  const power = 10n ** BigInt(Math.abs(shift))
  const magnitude = shift >= 0 ? digits * power : (digits + power / 2n) / power
  return amount < 0 ? -magnitude : magnitude
}

export function decimalToScaledInteger(amount: number, scale: number): number {
  const scaled = Number(decimalToScaledBigInt(amount, scale))
  if (!Number.isSafeInteger(scaled))
    throw new AmountTooLargeError('Decimal amount exceeds supported precision.')
  return scaled
}

export const toCents = (amount: number): number => decimalToScaledInteger(amount, 2)
export const fromCents = (cents: number): number => Math.round(cents) / 100
export const toBasisPoints = (percent: number): number => decimalToScaledInteger(percent, 2)
export const fromBasisPoints = (basisPoints: number): number => Math.round(basisPoints) / 100
