import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { ProductImage } from './product-image.tsx'

/** The 4:3 top of a menu tile: the first letter of the item's name, covered by its picture. */
export function ItemPicture({ item }: { readonly item: SafeProductSummary }) {
  const [letter] = resolveProductDisplayName(item, useDirection())
  return (
    <span
      aria-hidden
      className="relative flex aspect-4/3 w-full shrink-0 select-none items-center justify-center overflow-hidden bg-accent-soft text-figure font-semibold text-accent-text"
    >
      {letter}
      <ProductImage product={item} />
    </span>
  )
}
