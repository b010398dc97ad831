import { shortened } from './shortened.ts'

interface NamedLine {
  readonly productName: string
  readonly productNameAr?: string | null
}

const MAX_LENGTH = 300

/** What a paper or a form calls the lines of one product. Dishes that the catalog doesn't know have a name each. */
export function nameOfLines(lines: readonly NamedLine[]) {
  const names = [...new Set(lines.map(line => line.productName))]
  const productNameAr = names.length === 1 ? (lines[0]?.productNameAr ?? null) : null
  return { productName: shortened(names.join('، '), MAX_LENGTH), productNameAr }
}
