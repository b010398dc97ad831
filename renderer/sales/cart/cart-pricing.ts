import { type CartTotals, calculateCartTotals } from '#common/cart-totals.ts'
import { toCents } from '#common/decimal.ts'
import type { CartLineInput } from '#contract/sales.ts'
import type { RegisterCartLine } from './cart-line.ts'

/** Prices the cart with the service's own routine, from the prices that its lines carry. */
export function totalsOf(lines: readonly RegisterCartLine[], saleDiscount: number): CartTotals {
  const products = lines.map(({ productId: id, sku, name, unitPrice, taxRateBps }) => ({
    id,
    sku,
    name,
    sellingPriceCents: toCents(unitPrice),
    taxRateBps,
  }))
  const options = lines
    .flatMap(({ modifiers }) => modifiers)
    .map(({ optionId, name, unitPrice }) => ({ optionId, name, priceCents: toCents(unitPrice) }))
    .reverse() // the first match counts, and the option chosen last has the newest price
  return calculateCartTotals(lines, products, saleDiscount, options, { pricesIncludeTax: true })
}

/** The line as the completion request carries it. */
export function cartInputOf(line: RegisterCartLine): CartLineInput {
  const { productId, quantity, unitPrice, discount, manualAddition, ticketLineId } = line
  const { taxCategory, taxExemptionCode } = line
  const isVatChanged =
    taxCategory !== line.defaultTaxCategory ||
    (taxCategory !== 'S' && taxExemptionCode !== line.defaultTaxExemptionCode)
  return {
    productId,
    quantity,
    unitPrice,
    discount,
    modifiers: line.modifiers.map(({ optionId, quantity }) => ({ optionId, quantity })),
    ...(manualAddition && { manualAddition }),
    ...(ticketLineId && { ticketLineId }),
    // naming a category can need the right to give discounts
    ...(isVatChanged && { taxCategory, taxExemptionCode }),
  }
}
