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
 * A file must name a purchase price. One that only repeats the row's selling price before VAT stands in for it: so an
 * export writes it, also one that is older than the stored prices, and so does a shop that doesn't know it.
 */
export function importedPurchasePrice(
  price: number,
  priceBeforeVat: number,
  stored?: PurchasePrice,
): PurchasePrice {
  const given = givenPurchasePrice(price, stored)
  const isStandIn =
    given.purchasePriceCents === toCents(priceBeforeVat) &&
    given.purchasePriceCents !== stored?.purchasePriceCents
  return isStandIn ? { ...given, hasPurchasePrice: false } : given
}

/**
 * For a form that gives none. Goods that are sold before they are bought need a cost: until one is entered, it is the
 * selling price before VAT, and changes with it.
 */
export function keptPurchasePrice(product: SellingPrice, stored?: StoredPrices): PurchasePrice {
  const standInCents = centsBeforeVat(product)
  if (stored && (stored.hasPurchasePrice || centsBeforeVat(stored) === standInCents))
    return { purchasePriceCents: stored.purchasePriceCents, hasPurchasePrice: stored.hasPurchasePrice }
  return { purchasePriceCents: standInCents, hasPurchasePrice: false }
}

const centsBeforeVat = ({ sellingPriceCents, taxCategory, taxRateBps }: SellingPrice): number =>
  toCents(netFromGross(fromCents(sellingPriceCents), effectiveTaxRateBps(taxCategory, taxRateBps)))
