import { roundRatio } from '#common/round-ratio.ts'
import { sumOf } from '#common/sum-of.ts'
import { vatFitsRate } from '#common/vat.ts'
import type { SaleLine } from '../records/sale-record.ts'

/** Units of one product, with what was paid or refunded for them. */
export type Share = Pick<SaleLine, 'quantity' | 'lineTotalCents' | 'taxCents'>

/** A share with the sold line that gives it its name, price and VAT treatment. */
export interface SourcedShare {
  readonly source: SaleLine
  readonly share: Share
}

export const NOTHING: Share = { quantity: 0, lineTotalCents: 0, taxCents: 0 }

/**
 * What `quantity` more units of a product are refunded with, after the `returned` ones. Units go back pool by pool,
 * in the order of the sale's lines, and all refunds of a pool add up to what was paid for it.
 */
export function refundShares(
  soldLines: readonly SaleLine[],
  returned: Share,
  quantity: number,
): SourcedShare[] {
  const refunds: SourcedShare[] = []
  let earlier = returned
  let wanted = quantity
  for (const { source, share: paid } of poolsOf(soldLines)) {
    if (wanted === 0) break
    if (earlier.quantity >= paid.quantity) {
      earlier = minus(earlier, paid)
      continue
    }
    const units = Math.min(wanted, paid.quantity - earlier.quantity)
    refunds.push({ source, share: nextShare(paid, earlier, units, source.taxRateBps) })
    wanted -= units
    earlier = NOTHING
  }
  return refunds
}

/** Lines with the same VAT treatment are refunded as one, at their average price. */
function poolsOf(soldLines: readonly SaleLine[]): SourcedShare[] {
  const treatmentOf = (line: SaleLine) => `${line.taxCategory} ${line.taxRateBps} ${line.taxExemptionCode}`
  return [...Map.groupBy(soldLines, treatmentOf).values()].flatMap(lines => {
    const [source] = lines
    const share = {
      quantity: sumOf(lines, line => line.quantity),
      lineTotalCents: sumOf(lines, line => line.lineTotalCents),
      taxCents: sumOf(lines, line => line.taxCents),
    }
    if (source && taxFitsRate(share, source.taxRateBps)) return [{ source, share }]
    // each line's VAT was rounded by itself, and the sum is too far off to stand on one line
    return lines.map(line => ({ source: line, share: line }))
  })
}

/** The share of all units returned so far, less what earlier returns took. */
function nextShare(paid: Share, earlier: Share, quantity: number, rateBps: number): Share {
  const owed = (field: 'lineTotalCents' | 'taxCents') =>
    Math.max(0, roundRatio(paid[field], earlier.quantity + quantity, paid.quantity) - earlier[field])
  const lineTotalCents = owed('lineTotalCents')
  const withTax = (taxCents: number): Share => ({ quantity, lineTotalCents, taxCents })
  const proportional = withTax(Math.min(lineTotalCents, owed('taxCents')))

  // total and VAT are rounded apart, so the VAT can miss the rate by a halala: here, or in what is left to return
  const exactTax = (lineTotalCents * rateBps) / (10_000 + rateBps)
  const left = minus(paid, earlier)
  return (
    [proportional, withTax(Math.floor(exactTax)), withTax(Math.ceil(exactTax))].find(
      share => taxFitsRate(share, rateBps) && taxFitsRate(minus(left, share), rateBps),
    ) ?? withTax(Math.round(exactTax))
  )
}

const taxFitsRate = ({ lineTotalCents, taxCents }: Share, rateBps: number): boolean =>
  vatFitsRate(lineTotalCents - taxCents, taxCents, rateBps)

const minus = (share: Share, part: Share): Share => ({
  quantity: share.quantity - part.quantity,
  lineTotalCents: share.lineTotalCents - part.lineTotalCents,
  taxCents: share.taxCents - part.taxCents,
})
