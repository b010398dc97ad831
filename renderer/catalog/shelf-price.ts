import { MAX_AMOUNT, toBasisPoints } from '#common/decimal.ts'
import { effectiveTaxRateBps, grossFromNet, netFromGross } from '#common/vat.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { formatDecimalInputTrimmed, parseMoneyAmount } from '#renderer/ui/decimal-text.ts'

/** A shelf price that was stored or typed, rather than worked out from the price before VAT. */
export interface KnownPrice {
  /** Before VAT, as the field shows it. */
  readonly netText: string
  readonly gross: number
  readonly rateBps: number
}

export const knownPriceOf = (gross: number, rateBps: number): KnownPrice => ({
  netText: formatDecimalInputTrimmed(netFromGross(gross, rateBps)),
  gross,
  rateBps,
})

export const vatBpsOf = ({ taxCategory, taxRate }: SafeProductSummary): number =>
  effectiveTaxRateBps(taxCategory, toBasisPoints(taxRate))

export const storedPriceOf = (product: SafeProductSummary): KnownPrice =>
  knownPriceOf(product.sellingPrice, vatBpsOf(product))

/**
 * The shelf price for the text of the field before VAT; undefined above `MAX_AMOUNT`. A known price is kept while
 * its text stands there: no price before VAT in halalas gives 10.00.
 */
export function shelfPriceToSave(text: string, rateBps: number, known?: KnownPrice): number | undefined {
  const net = parseMoneyAmount(text)
  if (net > MAX_AMOUNT) return undefined // too large for the exact VAT arithmetic
  // Enter submits without the blur that normalizes the field's text
  const isKnown = known?.netText === formatDecimalInputTrimmed(net) && known.rateBps === rateBps
  const gross = isKnown ? known.gross : grossFromNet(net, rateBps)
  return gross > MAX_AMOUNT ? undefined : gross
}
