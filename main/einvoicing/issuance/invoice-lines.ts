import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import { roundRatio } from '#common/round-ratio.ts'
import { sumOf } from '#common/sum-of.ts'
import { effectiveTaxRateBps, vatFitsRate } from '#common/vat.ts'
import { exemptionReason, normaliseExemptionCode, type VatCategory } from '#common/vat-exemptions.ts'
import type { InvoiceLine, TaxSubtotal } from '#main/einvoice/index.ts'
import { xmlText } from './xml-text.ts'

export interface SoldLine {
  readonly productName: string
  readonly quantity: number
  readonly taxRateBps: number
  readonly taxCents: number
  /** With VAT, after every discount. */
  readonly lineTotalCents: number
  readonly taxCategory?: VatCategory
  readonly taxExemptionCode?: string | null
}

export const netCentsOf = (line: SoldLine): number => Math.max(0, line.lineTotalCents - line.taxCents)

export function invoiceLine(line: SoldLine, index: number): InvoiceLine {
  const { category, rateBps } = treatmentOf(line)
  const netCents = netCentsOf(line)
  const units = line.quantity > 0 ? line.quantity : 1
  // a price has two decimals: it is rounded up, and the surplus comes off as the line's discount
  const unitCents = Math.ceil(netCents / units)
  // a returned share of several lines can carry more rounding than one line may; the totals keep the stored VAT
  const vatCents = vatFitsRate(netCents, line.taxCents, rateBps)
    ? line.taxCents
    : roundRatio(netCents, rateBps, 10_000)
  return {
    id: String(index + 1),
    name: xmlText(line.productName) || 'N/A',
    quantity: line.quantity,
    unitCode: 'PCE',
    unitPrice: fromCents(unitCents),
    discount: fromCents(unitCents * units - netCents),
    lineTotal: fromCents(netCents),
    vatCategory: category,
    vatPercent: fromBasisPoints(rateBps),
    vatAmount: fromCents(vatCents),
  }
}

/** One for each category, rate and exemption code, in the order of their first lines. */
export function taxSubtotals(lines: readonly SoldLine[]): TaxSubtotal[] {
  const groups = Map.groupBy(lines, line => Object.values(treatmentOf(line)).join(' '))
  return (lines.length > 0 ? [...groups.values()] : [[]]).map(taxSubtotal)
}

function taxSubtotal(lines: readonly SoldLine[]): TaxSubtotal {
  const { category, rateBps, exemptionCode } = treatmentOf(lines[0])
  return {
    taxableAmount: fromCents(sumOf(lines, netCentsOf)),
    taxAmount: category === 'S' ? fromCents(sumOf(lines, line => line.taxCents)) : 0,
    taxCategory: category,
    taxPercent: fromBasisPoints(rateBps),
    ...(exemptionCode && {
      exemptionReasonCode: exemptionCode,
      exemptionReason: exemptionReason(exemptionCode)?.en ?? exemptionCode,
    }),
  }
}

function treatmentOf({ taxCategory, taxRateBps = 0, taxExemptionCode }: Partial<SoldLine> = {}) {
  const category: VatCategory = taxCategory === 'Z' || taxCategory === 'E' ? taxCategory : 'S'
  return {
    category,
    rateBps: effectiveTaxRateBps(category, taxRateBps),
    exemptionCode: normaliseExemptionCode(category, taxExemptionCode),
  }
}
