import { type NamedProduct, resolveProductDisplayName } from '#common/product-display-name.ts'
import { useDirection } from '#renderer/ui/language.ts'

interface ProductNameProps extends NamedProduct {
  readonly className?: string
}

/** A product or an option of a document, in the language of the screen. */
export const ProductName = ({ name, nameAr, className }: ProductNameProps) => (
  <bdi className={className}>{resolveProductDisplayName({ name, nameAr }, useDirection())}</bdi>
)
