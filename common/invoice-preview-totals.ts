import { fromCents } from './decimal.ts'

interface PreviewLine {
  /** In riyals, before VAT. */
  readonly netAmount: number
  readonly taxRateBps: number
}

/** The figures under the sample lines of an invoice design. */
export function calculateInvoiceTotals({ lines }: { readonly lines: readonly PreviewLine[] }) {
  let subtotal = 0
  let tax = 0
  for (const { netAmount, taxRateBps } of lines) {
    const cents = Math.round(netAmount * 100)
    subtotal += cents
    tax += Math.round((cents * taxRateBps) / 10_000)
  }
  return {
    subtotal: fromCents(subtotal),
    discount: 0,
    serviceCharge: 0,
    taxableAmount: fromCents(subtotal),
    tax: fromCents(tax),
    total: fromCents(subtotal + tax),
  }
}
