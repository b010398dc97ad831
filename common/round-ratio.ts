import { AmountTooLargeError } from './decimal.ts'

/** amount × numerator ÷ denominator, exactly, with a half rounded away from zero. */
export function roundRatio(amount: number, numerator: number, denominator: number): number {
  if (![amount, numerator, denominator].every(Number.isSafeInteger) || numerator < 0 || denominator <= 0)
    throw new RangeError('Invalid monetary ratio')
  const product = BigInt(amount) * BigInt(numerator)
  const divisor = BigInt(denominator)
  const magnitude = ((product < 0n ? -product : product) + divisor / 2n) / divisor
  if (magnitude > Number.MAX_SAFE_INTEGER) throw new AmountTooLargeError('Monetary amount exceeds safe range')
  return Number(product < 0n ? -magnitude : magnitude)
}

/** Splits a discount over amounts in proportion; the shares add up to it exactly. */
export function allocateDiscountCents(discountCents: number, nets: readonly number[]): number[] {
  const total = nets.reduce((sum, net) => sum + net, 0)
  if (discountCents <= 0 || total <= 0) return nets.map(() => 0)
  let reached = 0
  let allocated = 0
  return nets.map((net, index) => {
    reached += net
    const upToHere = index === nets.length - 1 ? discountCents : roundRatio(discountCents, reached, total)
    const share = upToHere - allocated
    allocated = upToHere
    return share
  })
}
