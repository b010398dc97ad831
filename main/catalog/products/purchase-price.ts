import { fromCents, toCents } from '#common/decimal.ts'
import { effectiveTaxRateBps, netFromGross } from '#common/vat.ts'
import type { ProductFields } from './write-product.ts'

export type PurchasePrice = Pick<ProductFields, 'purchasePriceCents' | 'hasPurchasePrice'>
type PricedProduct = Pick<ProductFields, 'sellingPriceCents' | 'taxCategory' | 'taxRateBps'>

/** One that repeats what is stored, as an edited export does, doesn't make a stand-in a purchase price. */
export function givenPurchasePrice(price: number, stored: Partial<PurchasePrice> = {}): PurchasePrice {
  const purchasePriceCents = toCents(price)
  const isNew = purchasePriceCents !== stored.purchasePriceCents
  return { purchasePriceCents, hasPurchasePrice: isNew || stored.hasPurchasePrice === true }
}

/** Goods that are sold before they are bought need a cost: until one is entered, it is the selling price before VAT. */
export function standInPurchasePrice(product: PricedProduct): PurchasePrice {
  const rateBps = effectiveTaxRateBps(product.taxCategory, product.taxRateBps)
  const price = netFromGross(fromCents(product.sellingPriceCents), rateBps)
  return { purchasePriceCents: toCents(price), hasPurchasePrice: false }
}
