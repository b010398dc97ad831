import type { PricedLine } from '#common/cart-totals.ts'
import { allocateDiscountCents, roundRatio } from '#common/round-ratio.ts'

type TaxedLine = Pick<PricedLine, 'quantity' | 'taxCents' | 'lineTotalCents'> & {
  readonly vatRecoveryBps: number
}

export interface LineCost {
  readonly recoverableTaxCents: number
  readonly inventoryCostCents: number
}

export const recoverableShare = (taxCents: number, recoveryBps: number): number =>
  roundRatio(taxCents, recoveryBps, 10_000)

/** The VAT that can't be recovered stays in the cost of the goods. */
function purchaseLineCost({ taxCents, lineTotalCents, vatRecoveryBps }: TaxedLine): LineCost {
  const recoverableTaxCents = recoverableShare(taxCents, vatRecoveryBps)
  return { recoverableTaxCents, inventoryCostCents: lineTotalCents - recoverableTaxCents }
}

/** Gives each line its cost, with its share of the additional costs. The shares add up to them exactly. */
export function withCosts<Line extends TaxedLine>(
  lines: readonly Line[],
  additionalCents: number,
): (Line & LineCost)[] {
  const nets = lines.map(line => line.lineTotalCents - line.taxCents)
  // goods that cost nothing can still have cost freight
  const weights = nets.some(net => net > 0) ? nets : lines.map(line => line.quantity)
  const shares = allocateDiscountCents(additionalCents, weights)
  return lines.map((line, index) => {
    const { recoverableTaxCents, inventoryCostCents } = purchaseLineCost(line)
    return { ...line, recoverableTaxCents, inventoryCostCents: inventoryCostCents + (shares[index] ?? 0) }
  })
}
