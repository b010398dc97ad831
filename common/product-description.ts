/*
 * Finds a product's Arabic name, supplier and notes, splitting its description at the separators
 * and sorting the pieces by their marks.
 */
import { normalizeUnicodeText } from './unicode-text.ts'

const SEPARATOR = ' | '
const ARABIC_NAME = 'AR: '
const SUPPLIER = 'Supplier: '

interface DescribedProduct {
  readonly nameAr: string | null
  readonly description: string | null
}

export const arabicNameOf = ({ nameAr, description }: DescribedProduct): string | null =>
  nameAr ?? parseProductDescription(description).nameAr

/** Older products carry their Arabic name and supplier inside the description, behind these marks. */
export function parseProductDescription(description: string | null | undefined) {
  const pieces = (description ?? '').split(SEPARATOR).map(piece => piece.trim())
  const marked = (mark: string) => {
    // If a mark occurs twice, the last piece counts; the notes leave out both.
    const piece = pieces.findLast(piece => piece.startsWith(mark))
    return piece === undefined ? null : normalizeUnicodeText(piece.slice(mark.length)) || null
  }
  // "Sweet | Supplier: Corner Shop" gives that supplier, the notes "Sweet" and null for the Arabic
  // name.
  return {
    nameAr: marked(ARABIC_NAME),
    supplierName: marked(SUPPLIER),
    notes: pieces
      .filter(piece => piece && !piece.startsWith(ARABIC_NAME) && !piece.startsWith(SUPPLIER))
      .join(SEPARATOR),
  }
}
