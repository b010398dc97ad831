import { sumOf } from '#common/sum-of.ts'
import { nameOfLines } from '#common/unmatched-items.ts'
import { refusal } from '#contract/domain-error.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import type { Label } from '#renderer/ui/language.ts'

/** A line of the sale or the purchase that goods go back from. */
export interface OriginalLine {
  readonly productId: string
  readonly productSku: string
  readonly productName: string
  readonly productNameAr?: string | null
  readonly quantity: number
  /** What is left of the product over all its lines; only a purchase knows it. */
  readonly returnableQuantity?: number
}

export interface ReturnRow {
  readonly productId: string
  readonly name: string
  readonly nameAr?: string | null
  readonly maximum: number
}

/** The text of each quantity field, by product id. */
export type TypedQuantities = Readonly<Record<string, string>>

const MAX_QUANTITY = 10_000

/** Goods go back by product, so the lines of one product share a row. */
export const returnRows = (original: readonly OriginalLine[]): ReturnRow[] =>
  [...Map.groupBy(original, line => line.productId)].map(([productId, lines]) => ({
    productId,
    name: nameOfLines(lines),
    nameAr: lines[0]?.productNameAr,
    maximum: lines[0]?.returnableQuantity ?? sumOf(lines, line => line.quantity),
  }))

export function isReturnQuantity(text: string): boolean {
  const quantity = parseDecimalInput(text)
  return Number.isInteger(quantity) && quantity >= 0 && quantity <= MAX_QUANTITY
}

interface Refusals {
  readonly invalid: Label
  readonly none: Label
}

/** What has been chosen so far, without quantities that are none. */
export const chosenLines = (original: readonly OriginalLine[], typed: TypedQuantities) =>
  returnRows(original).flatMap(({ productId }) => {
    const text = typed[productId] ?? ''
    const quantity = isReturnQuantity(text) ? parseDecimalInput(text) : 0
    return quantity > 0 ? { productId, quantity } : []
  })

/** The lines of the request. Whether that much may still go back is the service's to say. */
export function linesToReturn(original: readonly OriginalLine[], typed: TypedQuantities, refusals: Refusals) {
  if (!Object.values(typed).every(isReturnQuantity)) throw refusal(refusals.invalid)
  const lines = chosenLines(original, typed)
  if (lines.length === 0) throw refusal(refusals.none)
  return lines
}
