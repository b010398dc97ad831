import type { Direction } from './label.ts'
import { normalizeUnicodeText } from './unicode-text.ts'

export interface NamedProduct {
  readonly name: string
  readonly nameAr?: string | null
}

/** The product's name in the language of the screen or the paper, or in the other one where it has none. */
export function resolveProductDisplayName(product: NamedProduct, direction: Direction = 'ltr'): string {
  const english = normalizeUnicodeText(product.name)
  const arabic = normalizeUnicodeText(product.nameAr)
  return direction === 'rtl' ? arabic || english : english || arabic
}

interface SoldLine {
  readonly productName: string
  readonly productNameAr?: string | null
}

/** The same for a document's line, by its names as they were when sold. */
export const soldNameOf = (line: SoldLine, direction?: Direction): string =>
  resolveProductDisplayName({ name: line.productName, nameAr: line.productNameAr }, direction)
