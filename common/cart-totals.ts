/*
 * Prices a cart in whole cents, in two passes. The first prices each line with its modifiers and
 * its own discount; the second spreads the discount on the sale over what is left and works out
 * the VAT again on the smaller nets. The sums are taken from the rounded lines, so the VAT and the
 * total agree with the lines shown. Nothing is kept between calls, and an unknown product or
 * modifier option throws instead of being priced at nothing.
 */
import { toCents } from './decimal.ts'
import { allocateDiscountCents } from './round-ratio.ts'
import { sumOf } from './sum-of.ts'
import { effectiveTaxRateBps, lineTax } from './vat.ts'
import { normaliseExemptionCode, type VatCategory } from './vat-exemptions.ts'

/** One line of a sale or a purchase, with money in riyals. */
export interface CartLine {
  readonly productId: string
  /**
   * Multiplies the unit price and the modifiers alike, but not `discount`, which is taken off
   * once.
   */
  readonly quantity: number
  /** Of one unit, without its modifiers. */
  readonly unitPrice: number
  /** Off the whole line. */
  readonly discount?: number
  /** Their quantity is for each unit of the line. */
  readonly modifiers?: readonly { readonly optionId: string; readonly quantity: number }[]
  readonly manualAddition?: string
  /**
   * When set, it goes before the product's category; the same holds for the exemption code below.
   */
  readonly taxCategory?: VatCategory
  readonly taxExemptionCode?: string | null
}

/** The product as pricing sees it. */
export interface PricingProduct {
  readonly id: string
  readonly sku: string
  readonly name: string
  readonly nameAr?: string | null
  readonly sellingPriceCents: number
  readonly taxRateBps: number
  readonly taxCategory?: VatCategory
  readonly taxExemptionCode?: string | null
}

/** A modifier option as pricing sees it. */
export interface ModifierSnapshot {
  readonly optionId: string
  readonly name: string
  readonly nameAr?: string | null
  readonly priceCents: number
}

interface PricedModifier {
  /** Null for the cashier's own addition. */
  readonly optionId: string | null
  readonly name: string
  readonly nameAr: string | null
  readonly quantity: number
  readonly unitPriceCents: number
}

export interface PricedLine {
  readonly productId: string
  readonly productSku: string
  readonly productName: string
  readonly productNameAr: string | null
  readonly quantity: number
  readonly unitPriceCents: number
  /** The line's own discount, without its share of the sale's. */
  readonly discountCents: number
  readonly taxRateBps: number
  readonly taxCategory: VatCategory
  readonly taxExemptionCode: string | null
  readonly taxCents: number
  readonly lineTotalCents: number
  readonly modifiers: readonly PricedModifier[]
  /**
   * Kept apart from `unitPriceCents`, because `grossOf` needs both to rebuild the line before
   * discounts.
   */
  readonly modifierCentsPerUnit: number
}

export interface CartTotals {
  readonly lines: readonly PricedLine[]
  readonly subtotalCents: number
  readonly discountCents: number
  readonly taxCents: number
  readonly totalCents: number
}

interface PricingOptions {
  /** What is sold has a price with VAT; purchases add VAT on top. */
  readonly pricesIncludeTax?: boolean
}

/**
 * The first pass, for one line by itself. Its VAT and line total don't know of a discount on the
 * sale yet; `calculateCartTotals` overwrites both.
 */
function calculateLineTotals(
  line: CartLine,
  product: PricingProduct,
  snapshots: readonly ModifierSnapshot[] = [],
  { pricesIncludeTax = false }: PricingOptions = {},
): PricedLine {
  const unitPriceCents = toCents(line.unitPrice)
  const modifiers = priceModifiers(line, snapshots)
  const modifierCentsPerUnit = sumOf(modifiers, ({ unitPriceCents, quantity }) => unitPriceCents * quantity)
  const gross = (unitPriceCents + modifierCentsPerUnit) * line.quantity
  // A discount above the line's gross is cut to it: 9 riyals off a line of 5 takes off 500 cents,
  // so the net can't turn negative.
  const discountCents = clamp(toCents(line.discount ?? 0), gross)
  // The line decides first, then the product, and without either the standard category applies.
  // The rate has to follow the category, since an exempt line carries no VAT whatever the
  // product's rate.
  const taxCategory = line.taxCategory ?? product.taxCategory ?? 'S'
  const taxRateBps = effectiveTaxRateBps(taxCategory, product.taxRateBps)
  return {
    productId: line.productId,
    productSku: product.sku,
    productName: product.name,
    productNameAr: product.nameAr ?? null,
    quantity: line.quantity,
    unitPriceCents,
    discountCents,
    taxRateBps,
    taxCategory,
    taxExemptionCode: normaliseExemptionCode(taxCategory, line.taxExemptionCode ?? product.taxExemptionCode),
    ...taxed(gross - discountCents, taxRateBps, pricesIncludeTax),
    modifiers,
    modifierCentsPerUnit,
  }
}

/** Prices a cart to the halala, for the screen that shows it and for the service that stores it. */
export function calculateCartTotals(
  lines: readonly CartLine[],
  products: readonly PricingProduct[],
  saleDiscount: number,
  snapshots: readonly ModifierSnapshot[] = [],
  options: PricingOptions = {},
): CartTotals {
  // If two products share an id, the later one wins.
  const byId = new Map(products.map(product => [product.id, product]))
  const priced = lines.map(line => {
    const product = byId.get(line.productId)
    if (!product) throw new Error(`Unknown product: ${line.productId}`)
    return calculateLineTotals(line, product, snapshots, options)
  })
  const subtotalCents = sumOf(priced, grossOf)
  // In the order of the lines, since the shares are matched to them by index further down.
  const nets = priced.map(line => grossOf(line) - line.discountCents)
  // Bounded by what the line discounts have left over. With a line of 500 cents already reduced by
  // 200, a discount of 9 riyals on the sale counts as 300.
  const saleDiscountCents = clamp(
    toCents(saleDiscount),
    sumOf(nets, net => net),
  )
  const shares = allocateDiscountCents(saleDiscountCents, nets)
  // VAT is worked out afresh from the reduced net, not scaled down from the first result. The
  // spread order matters: `taxed` must come last to replace the VAT and line total of the first
  // pass. `discountCents` stays the line's own.
  const discounted = priced.map((line, index) => {
    const share = shares[index] ?? 0
    const net = Math.max(0, grossOf(line) - line.discountCents - share)
    return { ...line, ...taxed(net, line.taxRateBps, options.pricesIncludeTax ?? false) }
  })
  // With VAT on top, subtotal − discount + VAT gives the total: 30,000 − 1000 + 4350 = 33,350.
  // With prices that include VAT, the total is subtotal − discount, and the VAT is a part of it.
  return {
    lines: discounted,
    subtotalCents,
    discountCents: sumOf(priced, line => line.discountCents) + saleDiscountCents,
    taxCents: sumOf(discounted, line => line.taxCents),
    totalCents: Math.max(
      0,
      sumOf(discounted, line => line.lineTotalCents),
    ),
  }
}

/**
 * Nothing is given back while the payment is short: 1000 due and 900 paid gives 0, not −100.
 */
export const calculateChange = (totalCents: number, paidCents: number): number =>
  Math.max(0, paidCents - totalCents)

/**
 * Chosen options come first, in the order of the line, and the cashier's note last. The price is
 * taken from the snapshot, as the line itself carries none.
 */
function priceModifiers(line: CartLine, snapshots: readonly ModifierSnapshot[]): PricedModifier[] {
  const chosen: PricedModifier[] = (line.modifiers ?? []).map(({ optionId, quantity }) => {
    const snapshot = snapshots.find(each => each.optionId === optionId)
    if (!snapshot) throw new Error(`Unknown modifier option: ${optionId}`)
    const { name, nameAr = null, priceCents } = snapshot
    return { optionId, name, nameAr, quantity, unitPriceCents: priceCents }
  })
  // A note of spaces alone is dropped. A real one costs nothing and stands once, so it doesn't
  // alter the price.
  const addition = line.manualAddition?.trim()
  if (addition) chosen.push({ optionId: null, name: addition, nameAr: null, quantity: 1, unitPriceCents: 0 })
  return chosen
}

/**
 * `lineTotalCents` is what the customer pays in both cases: 1150 cents at 15% stays 1150 with 150
 * of VAT inside, while 1000 without VAT becomes 1150.
 */
function taxed(netCents: number, rateBps: number, isInclusive: boolean) {
  const taxCents = lineTax(netCents, rateBps, isInclusive)
  return { taxCents, lineTotalCents: isInclusive ? netCents : netCents + taxCents }
}

/**
 * Must stay the same formula as `gross` in `calculateLineTotals`, or the nets would no longer
 * match the discounts bounded by it.
 */
const grossOf = (line: PricedLine): number =>
  (line.unitPriceCents + line.modifierCentsPerUnit) * line.quantity

/**
 * A negative amount becomes 0, and so does a negative limit.
 */
const clamp = (cents: number, most: number): number => Math.min(Math.max(0, cents), Math.max(0, most))
