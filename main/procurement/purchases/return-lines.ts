import { roundRatio } from '#common/round-ratio.ts'
import { sumOf } from '#common/sum-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { CreatePurchaseReturnInput } from '#contract/purchases.ts'
import { type PurchaseLine, recoverableTaxOf } from './purchase-record.ts'

export type ReturnLine = Omit<
  PurchaseLine,
  'seq' | 'id' | 'purchaseId' | 'producedAt' | 'expiresAt' | 'batchNumber'
>

/** A return's lines: one for each requested product, worth its share of what was paid for the product. */
export function returnLines(
  bought: readonly ReturnLine[],
  returned: readonly ReturnLine[],
  requested: CreatePurchaseReturnInput['lines'],
): ReturnLine[] {
  const boughtLines = Map.groupBy(bought, line => line.productId)
  const returnedLines = Map.groupBy(returned, line => line.productId)
  return [...Map.groupBy(requested, line => line.productId)].map(([productId, requests]) => {
    const lines = boughtLines.get(productId) ?? []
    const [first] = lines
    if (!first) throw refusal(procurementMessages.returnLineNotBought)
    const quantity = sumOf(requests, request => request.quantity)
    return returnLine(first, nextShare(sumsOf(lines), sumsOf(returnedLines.get(productId) ?? []), quantity))
  })
}

type Sums = ReturnType<typeof sumsOf>

const sumsOf = (lines: readonly ReturnLine[]) => ({
  quantity: sumOf(lines, line => line.quantity),
  lineTotalCents: sumOf(lines, line => line.lineTotalCents),
  taxCents: sumOf(lines, line => line.taxCents),
  recoverableTaxCents: sumOf(lines, recoverableTaxOf),
})

/** What all returns so far are worth with this one, less the earlier ones: the last unit takes every remainder. */
function nextShare(whole: Sums, earlier: Sums, quantity: number): Sums {
  const reached = earlier.quantity + quantity
  if (reached > whole.quantity) throw refusal(procurementMessages.returnAboveBought)
  const share = (amount: keyof Sums) => roundRatio(whole[amount], reached, whole.quantity) - earlier[amount]
  const lineTotalCents = share('lineTotalCents')
  const taxCents = share('taxCents')
  const recoverableCents = share('recoverableTaxCents')
  // rounded apart, the recoverable VAT can run a halala ahead of the VAT; a later return then takes that halala
  const allowedLeadCents = reached < whole.quantity ? 1 : 0
  if (
    Math.min(lineTotalCents, taxCents, recoverableCents) < 0 ||
    recoverableCents > taxCents + allowedLeadCents
  )
    throw refusal(procurementMessages.returnsNeedReview)
  return { quantity, lineTotalCents, taxCents, recoverableTaxCents: Math.min(recoverableCents, taxCents) }
}

function returnLine(source: ReturnLine, share: Sums): ReturnLine {
  const netCents = share.lineTotalCents - share.taxCents
  // a product that was bought at several prices can go back above the price of its first line
  const unitPriceCents = Math.max(source.unitPriceCents, Math.ceil(netCents / share.quantity))
  return {
    ...share,
    productId: source.productId,
    productSku: source.productSku,
    productName: source.productName,
    productBarcode: source.productBarcode,
    unitName: source.unitName,
    unitPriceCents,
    discountCents: unitPriceCents * share.quantity - netCents,
    taxRateBps: source.taxRateBps,
    vatRecoveryBps: source.vatRecoveryBps,
    // the additional costs don't come back
    inventoryCostCents: share.lineTotalCents - share.recoverableTaxCents,
  }
}
