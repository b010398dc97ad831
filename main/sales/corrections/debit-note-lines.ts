import { toCents } from '#common/decimal.ts'
import { roundRatio } from '#common/round-ratio.ts'
import { nameOfLines } from '#common/unmatched-items.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CreateDebitNoteInput } from '#contract/sale-corrections.ts'
import type { SaleLine } from '../records/sale-record.ts'
import type { NewLine } from '../records/write-document.ts'

/** One line for each requested amount, which includes VAT as the product's last line in the sale had it. */
export function debitNoteLines(
  soldLines: readonly SaleLine[],
  requested: CreateDebitNoteInput['lines'],
): NewLine[] {
  const sources = new Map(soldLines.map(line => [line.productId, line]))
  return requested.map(({ productId, amount }) => {
    const source = sources.get(productId)
    if (!source) throw refusal(saleMessages.debitLineNotSold)
    const amountCents = toCents(amount)
    if (amountCents <= 0) throw refusal(saleMessages.debitNotPositive)
    const isTaxed = source.taxCategory === 'S'
    const taxRateBps = isTaxed ? source.taxRateBps : 0
    return {
      productId,
      productSku: source.productSku,
      productName: nameOfLines(soldLines.filter(line => line.productId === productId)),
      productNameAr: source.productNameAr,
      quantity: 1,
      unitPriceCents: amountCents,
      discountCents: 0,
      taxRateBps,
      taxCategory: source.taxCategory,
      taxExemptionCode: isTaxed ? null : source.taxExemptionCode,
      // the net is rounded, where a sale rounds the VAT: the two differ at an exact half
      taxCents: amountCents - roundRatio(amountCents, 10_000, 10_000 + taxRateBps),
      lineTotalCents: amountCents,
      modifiers: [],
    }
  })
}
