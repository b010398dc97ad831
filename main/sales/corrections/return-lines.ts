import { roundRatio } from '#common/round-ratio.ts'
import { sumOf } from '#common/sum-of.ts'
import { refusal } from '#contract/domain-error.ts'
import type { CreateSaleReturnInput } from '#contract/sale-corrections.ts'
import type { SaleLine, SaleRecord } from '../records/sale-record.ts'
import type { NewLine } from '../records/write-document.ts'

/** Units of one product, with what was paid or refunded for them. */
export type Share = Pick<SaleLine, 'quantity' | 'lineTotalCents' | 'taxCents'>
type OriginalSale = Pick<SaleRecord, 'lines' | 'subtotalCents' | 'discountCents' | 'totalCents'>

const NOTHING: Share = { quantity: 0, lineTotalCents: 0, taxCents: 0 }

/** One line for each requested product, however many lines the sale or the request has of it. */
export function returnLines(
  original: OriginalSale,
  returned: ReadonlyMap<string, Share>,
  requested: CreateSaleReturnInput['lines'],
): NewLine[] {
  const sold = Map.groupBy(original.lines, line => line.productId)
  const includesTax = original.totalCents === original.subtotalCents - original.discountCents
  return [...Map.groupBy(requested, line => line.productId)].map(([productId, requests]) => {
    const soldLines = sold.get(productId) ?? []
    const [source] = soldLines
    if (!source) throw refusal('Return line must reference the original sale.')
    const paid: Share = {
      quantity: sumOf(soldLines, line => line.quantity),
      lineTotalCents: sumOf(soldLines, line => line.lineTotalCents),
      taxCents: sumOf(soldLines, line => line.taxCents),
    }
    const earlier = returned.get(productId) ?? NOTHING
    const quantity = sumOf(requests, request => request.quantity)
    if (quantity > paid.quantity - earlier.quantity)
      throw refusal(`Return quantity exceeds remaining quantity for ${source.productName}.`)
    return returnLine(source, nextShare(paid, earlier, quantity), includesTax)
  })
}

/** The share of all units returned so far, less what earlier returns took: the parts add up to what was paid. */
function nextShare(paid: Share, earlier: Share, quantity: number): Share {
  const owed = (field: 'lineTotalCents' | 'taxCents') =>
    Math.max(0, roundRatio(paid[field], earlier.quantity + quantity, paid.quantity) - earlier[field])
  const lineTotalCents = owed('lineTotalCents')
  return { quantity, lineTotalCents, taxCents: Math.min(lineTotalCents, owed('taxCents')) }
}

function returnLine(source: SaleLine, share: Share, includesTax: boolean): NewLine {
  const pricedCents = includesTax ? share.lineTotalCents : share.lineTotalCents - share.taxCents
  const soldAtCents =
    source.unitPriceCents + sumOf(source.modifiers, option => option.unitPriceCents * option.quantity)
  // a product that was sold at several prices can be refunded above the price of its first line
  const unitPriceCents = Math.max(soldAtCents, Math.ceil(pricedCents / share.quantity))
  return {
    ...share,
    productId: source.productId,
    productSku: source.productSku,
    productName: source.productName,
    unitPriceCents,
    discountCents: unitPriceCents * share.quantity - pricedCents,
    taxRateBps: source.taxRateBps,
    taxCategory: source.taxCategory,
    taxExemptionCode: source.taxExemptionCode,
    modifiers: source.modifiers.map(({ optionId, nameSnapshot, quantity, unitPriceCents }) => ({
      optionId,
      name: nameSnapshot,
      quantity,
      unitPriceCents,
    })),
  }
}
