import { decimalToScaledInteger, fromCents, toCents } from './decimal.ts'
import { roundRatio } from './round-ratio.ts'
import type { VatCategory } from './vat-exemptions.ts'

/** Applies while the shop has set no rate of its own. */
export const STANDARD_VAT_BPS = 1500

export function effectiveTaxRateBps(category: VatCategory, systemRateBps: number): number {
  if (category !== 'S') return 0
  return systemRateBps > 0 ? systemRateBps : STANDARD_VAT_BPS
}

/** The VAT that an amount contains. */
export const taxFromInclusive = (cents: number, rateBps: number): number =>
  cents <= 0 || rateBps <= 0 ? 0 : roundRatio(cents, rateBps, 10_000 + rateBps)

/** The VAT that an amount contains, or that is due on top of it. */
export const lineTax = (cents: number, rateBps: number, isInclusive: boolean): number =>
  isInclusive ? taxFromInclusive(cents, rateBps) : roundRatio(cents, rateBps, 10_000)

/**
 * The shelf price of a price before VAT, which may have more than two decimals: 8.6957 gives 10.00, and 8.70 doesn't.
 * So not every shelf price survives the round trip by `netFromGross`: keep unchanged ones as stored.
 */
export const grossFromNet = (net: number, rateBps: number): number =>
  fromCents(roundRatio(decimalToScaledInteger(net, 6), 10_000 + Math.max(0, rateBps), 100_000_000))

/** The price before VAT of a shelf price, in halalas. */
export const netFromGross = (gross: number, rateBps: number): number =>
  fromCents(rateBps > 0 ? roundRatio(toCents(gross), 10_000, 10_000 + rateBps) : toCents(gross))

/** A line can be signed as an e-invoice only if its VAT is within 1.1 halalas of its net amount times its rate. */
export const vatFitsRate = (netCents: number, vatCents: number, rateBps: number): boolean =>
  Math.abs(vatCents * 10_000 - netCents * rateBps) <= 11_000
