/*
 * Turns a stored suspended sale back into what the cart works with: lines with keys of their own,
 * and the discount on the sale as a whole. Lines are rebuilt in stored order, each seeing those
 * before it, and the sale discount is what remains once their discounts are taken out. The two
 * results belong together, as using the stored discount beside these lines would count line
 * discounts twice.
 */
import { fromCents, toBasisPoints, toCents } from '#common/decimal.ts'
import { resolveProductDisplayName, soldNameOf } from '#common/product-display-name.ts'
import type { SafeSaleSummary, SaleLineSummary } from '#contract/sale-record.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { availableLineKey, cartLineKey, type RegisterCartLine } from './cart-line.ts'

/**
 * Left out because the cart works out tax and line totals afresh.
 */
type SavedLine = Omit<SaleLineSummary, 'tax' | 'lineTotal'>

/** What the cart reads of a suspended sale. */
export interface SuspendedSale
  extends Pick<SafeSaleSummary, 'id' | 'saleType' | 'customer' | 'discount' | 'notes'> {
  readonly lines: readonly SavedLine[]
}

export function resumedLines(sale: SuspendedSale): RegisterCartLine[] {
  const lines: RegisterCartLine[] = []
  // The growing list is passed along so that a repeated product gets a free key.
  for (const saved of sale.lines) lines.push(resumedLine(saved, lines))
  return lines
}

/** The stored discount includes those of the lines, which the resumed lines carry again. */
export function resumedSaleDiscount({ discount, lines }: SuspendedSale): number {
  // Summed in whole cents to avoid floating-point drift: 330 − 110 gives 220, so 2.20.
  const ofLines = lines.reduce((sum, line) => sum + toCents(line.discount), 0)
  return fromCents(Math.max(0, toCents(discount) - ofLines))
}

/**
 * The saved VAT category and code are also set as the defaults, so an untouched line reports no
 * VAT change.
 */
function resumedLine(saved: SavedLine, earlier: readonly RegisterCartLine[]): RegisterCartLine {
  const { productId, quantity, unitPrice, discount, taxCategory, taxExemptionCode } = saved
  const direction = currentDirection()
  const modifiers = saved.modifiers.flatMap(({ optionId, name, nameAr, quantity, unitPrice }) =>
    optionId === null
      ? []
      : { optionId, name: resolveProductDisplayName({ name, nameAr }, direction), quantity, unitPrice },
  )
  // Only the first free entry without an option id becomes the note, under its name as stored.
  const addition = saved.modifiers.find(({ optionId, unitPrice }) => optionId === null && unitPrice === 0)
  return {
    key: availableLineKey(cartLineKey(productId, modifiers), earlier),
    productId,
    sku: saved.productSku,
    name: soldNameOf(saved, direction),
    quantity,
    unitPrice,
    discount,
    taxRateBps: toBasisPoints(saved.taxRate),
    taxCategory,
    taxExemptionCode,
    defaultTaxCategory: taxCategory,
    defaultTaxExemptionCode: taxExemptionCode,
    modifiers,
    manualAddition: addition?.name ?? '',
    ticketLineId: saved.id,
  }
}
