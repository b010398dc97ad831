import { fromCents, toCents } from '#common/decimal.ts'
import { effectiveTaxRateBps, netFromGross } from '#common/vat.ts'
import type { ProductFields } from './write-product.ts'

type PurchasePrice = Pick<ProductFields, 'purchasePriceCents' | 'hasPurchasePrice'>
type SellingPrice = Pick<ProductFields, 'sellingPriceCents' | 'taxCategory' | 'taxRateBps'>
export type StoredPrices = PurchasePrice & SellingPrice

/** One that repeats what is stored, as an edited export does, doesn't make a stand-in a purchase price. */
export function givenPurchasePrice(price: number, stored?: PurchasePrice): PurchasePrice {
  const purchasePriceCents = toCents(price)
  const isStored = purchasePriceCents === stored?.purchasePriceCents
  return { purchasePriceCents, hasPurchasePrice: isStored ? stored.hasPurchasePrice : true }
}

/**
 * Files can't leave the purchase price out. Who doesn't know it repeats the selling price before VAT, as an export
 * does, which may be older than the prices of today.
 */
export function importedPurchasePrice(
  price: number,
  priceBeforeVat: number,
  stored?: PurchasePrice,
): PurchasePrice {
  const isStandIn =
    toCents(price) === toCents(priceBeforeVat) && toCents(price) !== stored?.purchasePriceCents
  return isStandIn
    ? { purchasePriceCents: toCents(price), hasPurchasePrice: false }
    : givenPurchasePrice(price, stored)
}

/**
 * The purchase price where a form gives none. Goods that are sold before they are bought need a cost: until one is
 * entered, it is the selling price before VAT, and changes with it.
 */
export function keptPurchasePrice(product: SellingPrice, stored?: StoredPrices): PurchasePrice {
  const standInCents = centsBeforeVat(product)
  if (stored && (stored.hasPurchasePrice || centsBeforeVat(stored) === standInCents))
    return { purchasePriceCents: stored.purchasePriceCents, hasPurchasePrice: stored.hasPurchasePrice }
  return { purchasePriceCents: standInCents, hasPurchasePrice: false }
}

const centsBeforeVat = ({ sellingPriceCents, taxCategory, taxRateBps }: SellingPrice): number =>
  toCents(netFromGross(fromCents(sellingPriceCents), effectiveTaxRateBps(taxCategory, taxRateBps)))
