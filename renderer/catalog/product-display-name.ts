import { normalizeUnicodeText } from '#common/unicode-text.ts'
import type { Direction } from '#renderer/ui/language.ts'

interface NamedProduct {
  readonly name: string
  readonly nameAr?: string | null
}

/** The product's name in the screen's language, or in the other one where it has none. */
export function resolveProductDisplayName(product: NamedProduct, direction: Direction = 'ltr'): string {
  const english = normalizeUnicodeText(product.name)
  const arabic = normalizeUnicodeText(product.nameAr)
  return direction === 'rtl' ? arabic || english : english || arabic
}
