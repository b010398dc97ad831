import { type CartLine, type CartTotals, calculateCartTotals, type PricingProduct } from './cart-totals.ts'
import { toCents } from './decimal.ts'

/** A supplier's invoice, with money in riyals and before VAT. */
interface PurchaseAmounts {
  readonly lines: readonly CartLine[]
  readonly purchaseDiscount: number
  readonly additionalCost?: number
  readonly additionalTax?: number
}

export interface PurchaseTotals extends CartTotals {
  /** The VAT of the lines, without `additionalTaxCents`. */
  readonly taxCents: number
  readonly additionalCostCents: number
  readonly additionalTaxCents: number
  /** The lines with their VAT, and the additional cost with its own. */
  readonly totalCents: number
}

/** Prices a purchase to the halala, for the form that shows it and for the service that stores it. */
export function calculatePurchaseTotals(
  purchase: PurchaseAmounts,
  products: readonly PricingProduct[],
  supplier: { readonly vatStatus: string } | undefined,
): PurchaseTotals {
  // an unregistered supplier may not charge VAT, whatever the goods are
  const lines =
    supplier?.vatStatus === 'unregistered'
      ? purchase.lines.map((line): CartLine => ({ ...line, taxCategory: 'E' }))
      : purchase.lines
  const goods = calculateCartTotals(lines, products, purchase.purchaseDiscount)
  const additionalCostCents = toCents(purchase.additionalCost ?? 0)
  const additionalTaxCents = toCents(purchase.additionalTax ?? 0)
  return {
    ...goods,
    additionalCostCents,
    additionalTaxCents,
    totalCents: goods.totalCents + additionalCostCents + additionalTaxCents,
  }
}
