import { shortened } from './shortened.ts'

/** The SKU under which items of an online order are sold that the shop's catalog doesn't know. They have no cost. */
export const UNMATCHED_ITEMS_SKU = 'ONLINE-MISC-ITEMS'
/** What they are called together. Each line of a sale has the customer's own name for its dish. */
export const UNMATCHED_ITEMS_NAME = 'أصناف المنصة (غير مطابقة)'

interface SoldLine {
  readonly productSku: string
  readonly productName: string
}

const MAX_LENGTH = 300

/** What the lines of one product are called where they stand as one: by every name, if each dish has its own. */
export function nameOfLines(lines: readonly SoldLine[]): string {
  const names = new Set(lines.map(line => line.productName))
  const [first = ''] = names
  return lines[0]?.productSku === UNMATCHED_ITEMS_SKU ? shortened([...names].join('، '), MAX_LENGTH) : first
}
