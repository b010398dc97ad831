import type { RegisterCartLine } from './cart-line.ts'

interface CartOfOrder {
  readonly lines: readonly RegisterCartLine[]
  /** What the customer's order held when it was opened. */
  readonly orderedLines: readonly RegisterCartLine[]
}

/** What the cashier has put into the cart beside the customer's order. */
export function addedLines({ lines, orderedLines }: CartOfOrder): RegisterCartLine[] {
  const ordered = new Map(orderedLines.map(line => [line.key, line.quantity]))
  return lines.flatMap(line => {
    const ofOrder = ordered.get(line.key)
    if (ofOrder === undefined) return line
    const quantity = line.quantity - ofOrder
    // a discount was given on the whole line
    return quantity > 0 ? { ...line, quantity, discount: 0 } : []
  })
}
