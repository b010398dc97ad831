/*
 * Checks the amounts of a whole document: its tax subtotals, its allowances and the totals that
 * follow from them. Each function appends messages to the array it is given, so one pass can
 * collect several problems. The totals form a chain from the line totals to the payable amount,
 * and each link is computed from the amounts stated in the invoice, not from the result of the
 * link before.
 */
import { Amount } from './amount.ts'
import { isFiniteNumber, offBy, requireFiniteAmount } from './amount-checks.ts'
import { type DocumentAllowance, type Invoice, isZeroRateCategory, type TaxSubtotal } from './invoice.ts'

const PERCENT = { min: 0, max: 100 }

export function pushTaxSubtotalErrors(subtotals: readonly TaxSubtotal[] | undefined, errors: string[]): void {
  // A missing list and an empty one get the same message, and the loop below then has nothing to
  // do.
  if (!subtotals?.length) errors.push('At least one taxSubtotal is required')
  subtotals?.forEach((subtotal, index) => {
    const label = `taxSubtotal[${index}]`
    const { taxCategory, taxPercent } = subtotal
    requireFiniteAmount(subtotal.taxableAmount, `${label}.taxableAmount`, errors, { min: 0 })
    requireFiniteAmount(subtotal.taxAmount, `${label}.taxAmount`, errors, { min: 0 })
    requireFiniteAmount(taxPercent, `${label}.taxPercent`, errors, PERCENT)
    // Ends the work on this subtotal only; what follows concerns the categories without VAT, which
    // need a zero rate and a reason.
    if (!isZeroRateCategory(taxCategory)) return
    if (taxPercent !== 0) errors.push(`${label}: taxPercent must be 0 for category ${taxCategory}`)
    if (!subtotal.exemptionReasonCode && !subtotal.exemptionReason)
      errors.push(`${label}: exemptionReasonCode or exemptionReason is required for category ${taxCategory}`)
  })
}

export function pushAllowanceErrors(
  allowances: readonly DocumentAllowance[] | undefined,
  errors: string[],
): void {
  allowances?.forEach((allowance, index) => {
    const label = `allowances[${index}]`
    requireFiniteAmount(allowance.amount, `${label}.amount`, errors, { min: 0 })
    requireFiniteAmount(allowance.vatPercent, `${label}.vatPercent`, errors, PERCENT)
    if (!allowance.reason) errors.push(`${label}.reason is required`)
  })
}

type Total =
  'lineExtensionAmount' | 'taxExclusiveAmount' | 'taxInclusiveAmount' | 'payableAmount' | 'taxTotal'

export function pushTotalsErrors(invoice: Invoice, errors: string[]): void {
  const { lineExtensionAmount, taxExclusiveAmount, taxInclusiveAmount, taxTotal, allowanceTotalAmount } =
    invoice
  const compare = (field: Total, formula: string, expected: Amount) => {
    const actual = invoice[field]
    // offBy() calls a value that isn't finite a mismatch, so without the first test such a total
    // would get a misleading message here.
    if (isFiniteNumber(actual) && offBy(expected, actual))
      errors.push(`${field} ${actual} ≠ ${formula} (${expected})`)
  }

  compare('lineExtensionAmount', 'sum of line totals', sumOf(invoice.lines?.map(line => line.lineTotal)))
  if (isFiniteNumber(lineExtensionAmount)) {
    // A stated total, even 0, takes precedence over the list. Without one, allowances of 50 and 25
    // on lines of 1000 lead to an expected 925.
    const allowances =
      allowanceTotalAmount == null ? invoice.allowances?.map(({ amount }) => amount) : [allowanceTotalAmount]
    compare(
      'taxExclusiveAmount',
      'lineExtensionAmount − allowances',
      Amount.of(lineExtensionAmount).minus(sumOf(allowances)),
    )
  }
  if (isFiniteNumber(taxExclusiveAmount) && isFiniteNumber(taxTotal))
    compare('taxInclusiveAmount', 'taxExclusiveAmount + taxTotal', sumOf([taxExclusiveAmount, taxTotal]))
  // Each step is skipped when an amount it starts from isn't finite, as there is nothing to
  // compare with.
  if (isFiniteNumber(taxInclusiveAmount)) {
    // The prepaid amount is negated so that one sum does it all: 1150.40 with 150 prepaid and a
    // rounding of -0.40 leaves 1000.00 to pay.
    const terms = [taxInclusiveAmount, -(invoice.prepaidAmount ?? 0), invoice.payableRoundingAmount ?? 0]
    compare('payableAmount', 'taxInclusive − prepaid + rounding', sumOf(terms))
  }
  compare('taxTotal', 'sum of taxSubtotals', sumOf(invoice.taxSubtotals?.map(({ taxAmount }) => taxAmount)))
}

/** A value that isn't finite is reported by another check, and counts as 0 here. */
const sumOf = (values: readonly number[] = []): Amount =>
  values.filter(isFiniteNumber).reduce((sum, value) => sum.plus(Amount.of(value)), Amount.of(0))
