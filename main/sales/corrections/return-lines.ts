/*
 * Turns requested goods into credit note lines and tells how many units are left to return. Both
 * exported functions take what earlier notes gave back, summed by product id. Requests are merged
 * by product and checked against what is left, refundShares decides the money, and returnLine then
 * works backwards from that money to a unit price and discount.
 */
import { productLabel } from '#common/product-display-name.ts'
import { sumOf } from '#common/sum-of.ts'
import { nameOfLines } from '#common/unmatched-items.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CreateSaleReturnInput } from '#contract/sale-corrections.ts'
import { pricesIncludeTax, type SaleRecord } from '../records/sale-record.ts'
import type { NewLine } from '../records/write-document.ts'
import { NOTHING, refundShares, type Share, type SourcedShare } from './refund-shares.ts'

type OriginalSale = Pick<SaleRecord, 'lines' | 'subtotalCents' | 'discountCents' | 'totalCents'>

/** How many units of each sold product may still go back. */
export function returnableQuantities(
  sold: OriginalSale['lines'],
  returned: ReadonlyMap<string, Share>,
): Record<string, number> {
  const left: Record<string, number> = {}
  // A product can stand on several sold lines, so these are added up before the returned units
  // come off: lines of 1 and 2 with 1 returned leave 2. A product that is fully returned stays in
  // the result with 0.
  for (const [productId, lines] of Map.groupBy(sold, line => line.productId))
    left[productId] = sumOf(lines, line => line.quantity) - (returned.get(productId) ?? NOTHING).quantity
  return left
}

/** A credit note's lines: one for each requested product, or several where one line's VAT would be wrong. */
export function returnLines(
  original: OriginalSale,
  returned: ReadonlyMap<string, Share>,
  requested: CreateSaleReturnInput['lines'],
): NewLine[] {
  const sold = Map.groupBy(original.lines, line => line.productId)
  // Merging comes before the check, or two requests for 2 units each would both pass against 3
  // sold.
  return [...Map.groupBy(requested, line => line.productId)].flatMap(([productId, requests]) => {
    const soldLines = sold.get(productId) ?? []
    if (soldLines.length === 0) throw refusal(saleMessages.returnLineNotSold)
    // Named from all of the product's sold lines, so each line of the refund carries the same
    // name.
    const productName = nameOfLines(soldLines)
    const earlier = returned.get(productId) ?? NOTHING
    const quantity = sumOf(requests, request => request.quantity)
    if (quantity > sumOf(soldLines, line => line.quantity) - earlier.quantity)
      throw refusal(saleMessages.returnAboveSold, {
        detail: productLabel({ name: productName, nameAr: soldLines[0]?.productNameAr }),
      })
    return refundShares(soldLines, earlier, quantity).map(refund => ({
      ...returnLine(refund, pricesIncludeTax(original)),
      productName,
    }))
  })
}

function returnLine({ source, share }: SourcedShare, includesTax: boolean): Omit<NewLine, 'productName'> {
  // Unit price and discount follow the sale's own pricing. With VAT on top, a share of 1035 with
  // 135 VAT is priced at 900, which a unit price of 1000 shows as a discount of 100.
  const pricedCents = includesTax ? share.lineTotalCents : share.lineTotalCents - share.taxCents
  const soldAtCents =
    source.unitPriceCents + sumOf(source.modifiers, option => option.unitPriceCents * option.quantity)
  // a product that was sold at several prices can be refunded above the price of its first line
  const unitPriceCents = Math.max(soldAtCents, Math.ceil(pricedCents / share.quantity))
  // The discount takes up the difference, so price times quantity less discount gives the priced
  // amount exactly. Rounding the unit price up keeps it from going negative: 667 for 2 units
  // becomes 334 each, less 1.
  return {
    ...share,
    productId: source.productId,
    productSku: source.productSku,
    productNameAr: source.productNameAr,
    unitPriceCents,
    discountCents: unitPriceCents * share.quantity - pricedCents,
    taxRateBps: source.taxRateBps,
    taxCategory: source.taxCategory,
    taxExemptionCode: source.taxExemptionCode,
    modifiers: source.modifiers.map(option => ({
      optionId: option.optionId,
      name: option.nameSnapshot,
      nameAr: option.nameSnapshotAr,
      quantity: option.quantity,
      unitPriceCents: option.unitPriceCents,
    })),
  }
}
