import { fromCents, toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { nameOfLines } from '#common/unmatched-items.ts'
import type { SaleLineSummary } from '#contract/sale-record.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'

type SoldLine = Pick<
  SaleLineSummary,
  'productId' | 'productSku' | 'productName' | 'productNameAr' | 'lineTotal'
>

/** A debit note as typed so far; `typed` holds the text of each product's amount, by product id. */
export function debitNoteDraft(sold: readonly SoldLine[], typed: Readonly<Record<string, string>>) {
  const rows = [...Map.groupBy(sold, line => line.productId)].map(([productId, lines]) => {
    const text = typed[productId] ?? ''
    const amount = parseDecimalInput(text)
    return {
      productId,
      name: nameOfLines(lines),
      nameAr: lines[0]?.productNameAr,
      /** What the invoice charged for the product, over all its lines. */
      charged: fromCents(sumOf(lines, line => toCents(line.lineTotal))),
      text,
      amount,
      isInRange: isAmountInRange(amount),
    }
  })
  const lines = rows
    .filter(({ amount, isInRange }) => isInRange && amount > 0)
    .map(({ productId, amount }) => ({ productId, amount }))
  return {
    rows,
    lines,
    total: fromCents(sumOf(lines, line => toCents(line.amount))),
    isSendable: lines.length > 0 && rows.every(row => row.isInRange),
  }
}

export type DebitNoteRow = ReturnType<typeof debitNoteDraft>['rows'][number]
