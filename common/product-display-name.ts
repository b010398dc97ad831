import type { Direction, Label } from './label.ts'
import { arabicNameOf } from './product-description.ts'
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

interface CatalogProduct extends NamedProduct {
  readonly description?: string | null
}

/** Both names, for a message that names the product. */
export function productLabel({ name, nameAr = null, description = null }: CatalogProduct): Label {
  const product = { name, nameAr: arabicNameOf({ nameAr, description }) }
  return { en: resolveProductDisplayName(product, 'ltr'), ar: resolveProductDisplayName(product, 'rtl') }
}

interface SoldLine {
  readonly productName: string
  readonly productNameAr?: string | null
}

/** The same for a document's line, by its names as they were when sold. */
export const soldNameOf = (line: SoldLine, direction?: Direction): string =>
  resolveProductDisplayName({ name: line.productName, nameAr: line.productNameAr }, direction)
