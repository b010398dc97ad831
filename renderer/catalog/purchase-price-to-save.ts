import { hasStandInCost } from '#common/stand-in-cost.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { parseMoneyAmount } from '#renderer/ui/decimal-text.ts'

/** For a form that asks only for the price before VAT, which stands in until a purchase price is known. */
export const purchasePriceToSave = (priceText: string, product?: SafeProductSummary): number =>
  product && !hasStandInCost(product) ? product.purchasePrice : parseMoneyAmount(priceText)
