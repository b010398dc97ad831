/*
 * Shared tests for the amounts of an invoice: one compares two amounts within a tolerance, in
 * decimal arithmetic, the other checks a single value against bounds.
 */
import { Amount } from './amount.ts'

/** The largest difference, in riyals, that a cross-check between amounts lets pass. */
const AMOUNT_TOLERANCE = 0.011
const TOLERANCE = Amount.of(AMOUNT_TOLERANCE)

export const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value)

/**
 * The difference must be larger than the tolerance: 0.741 against 0.73 is off by exactly 0.011 and
 * passes. A value that isn't finite counts as off.
 */
export function offBy(expected: number | Amount, actual: number): boolean {
  const one = isFiniteNumber(expected) ? Amount.of(expected) : expected
  if (!(one instanceof Amount) || !isFiniteNumber(actual)) return true
  const other = Amount.of(actual)
  return one.minus(other).exceeds(TOLERANCE) || other.minus(one).exceeds(TOLERANCE)
}

interface Bounds {
  readonly min?: number
  readonly max?: number
}

export function requireFiniteAmount(
  value: unknown,
  label: string,
  errors: string[],
  bounds: Bounds = {},
): boolean {
  const breach = breachOf(value, bounds)
  if (breach) errors.push(`${label} must be ${breach}`)
  return !breach
}

function breachOf(value: unknown, { min, max }: Bounds): string | undefined {
  // Must come first, since NaN is neither below nor above a bound and would pass both.
  if (!isFiniteNumber(value)) return 'a finite number'
  if (min !== undefined && value < min) return `>= ${min}`
  return max !== undefined && value > max ? `<= ${max}` : undefined
}
