import { useDirection } from '#renderer/ui/language.ts'
import { type NamedProduct, resolveProductDisplayName } from './product-display-name.ts'

interface ProductNameProps extends NamedProduct {
  readonly className?: string
}

/** A product or an option of a document, in the language of the screen. */
export const ProductName = ({ name, nameAr, className }: ProductNameProps) => (
  <bdi className={className}>{resolveProductDisplayName({ name, nameAr }, useDirection())}</bdi>
)
