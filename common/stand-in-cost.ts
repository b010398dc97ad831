import { toBasisPoints } from './decimal.ts'
import { effectiveTaxRateBps, netFromGross } from './vat.ts'
import type { VatCategory } from './vat-exemptions.ts'

interface PricedProduct {
  readonly purchasePrice: number
  readonly sellingPrice: number
  /** In percent. */
  readonly taxRate: number
  readonly taxCategory: VatCategory
}

/**
 * Forms that don't ask for a purchase price store the selling price before VAT as one: goods that are sold before
 * they are bought need a cost. It says nothing of what they are bought for.
 */
export const hasStandInCost = ({
  purchasePrice,
  sellingPrice,
  taxRate,
  taxCategory,
}: PricedProduct): boolean =>
  purchasePrice === netFromGross(sellingPrice, effectiveTaxRateBps(taxCategory, toBasisPoints(taxRate)))
