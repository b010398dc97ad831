/*
 * Checks one invoice line and appends a message for each breach to the caller's array. Fields are
 * first tested alone, then against each other: quantity, price and discount against the line
 * total, and that total against the VAT.
 */
import { Amount } from './amount.ts'
import { isFiniteNumber, offBy } from './amount-checks.ts'
import { type InvoiceLine, isZeroRateCategory } from './invoice.ts'

const NOT_NEGATIVE = ['quantity', 'unitPrice', 'lineTotal', 'vatAmount'] as const

export function pushLineErrors(line: InvoiceLine, errors: string[]): void {
  const report = (message: string) => errors.push(`Line ${line.id || '?'}: ${message}`)
  const { quantity, unitPrice, lineTotal, vatCategory, vatPercent, vatAmount } = line
  const discount = line.discount ?? 0

  for (const field of NOT_NEGATIVE)
    if (!isAtLeastZero(line[field])) report(`${field} must be a finite number >= 0`)
  if (!isAtLeastZero(vatPercent) || vatPercent > 100) report('vatPercent must be 0-100')
  if (!isAtLeastZero(discount)) report('discount must be a finite number >= 0')

  // Only finite numbers enter the arithmetic; the others have been reported above.
  if ([quantity, unitPrice, lineTotal, discount].every(isFiniteNumber)) {
    const gross = Amount.of(quantity).times(Amount.of(unitPrice))
    const reduction = Amount.of(discount)
    const net = gross.minus(reduction)
    if (reduction.exceeds(gross)) report(`discount ${discount} exceeds quantity×unitPrice (${gross})`)
    // With 3 × 9.99 − 2 the net is 27.97: a lineTotal of 27.98 is within the tolerance, 28.00 is
    // reported.
    if (offBy(net, lineTotal)) report(`lineTotal ${lineTotal} ≠ quantity×unitPrice−discount (${net})`)
  }

  if ([lineTotal, vatPercent, vatAmount].every(isFiniteNumber)) {
    // Starts from the stated lineTotal, not the computed net, so a wrong total isn't reported a
    // second time as wrong VAT.
    const vat = Amount.of(lineTotal).percent(Amount.of(vatPercent))
    if (isZeroRateCategory(vatCategory) && vatPercent !== 0)
      report(`vatPercent must be 0 for VAT category ${vatCategory}`)
    if (vatCategory === 'S' && vatPercent === 0)
      report('vatPercent must be > 0 for standard-rated category S')
    if (offBy(vat, vatAmount)) report(`vatAmount ${vatAmount} ≠ lineTotal×vatPercent (${vat})`)
  }
}

const isAtLeastZero = (value: number): boolean => isFiniteNumber(value) && value >= 0
