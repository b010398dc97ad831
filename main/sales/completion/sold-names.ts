import type { CartTotals, PricedLine } from '#common/cart-totals.ts'
import type { CartLineInput } from '#contract/sales.ts'

type Names = Pick<PricedLine, 'productName' | 'productNameAr'>
/** What each line of a cart is sold as; undefined for the name of its product. */
export type SoldNames = readonly (Names | undefined)[]

export const withNames = (totals: CartTotals, names: SoldNames): CartTotals => ({
  ...totals,
  lines: totals.lines.map((line, place) => ({ ...line, ...names[place] })),
})

interface TicketLine extends Names {
  readonly id: string
  readonly productId: string
}

/** What comes from the ticket keeps its name, which the register can't change. */
export function namesOnTicket(lines: readonly CartLineInput[], ticket: readonly TicketLine[]): SoldNames {
  const byId = new Map(ticket.map(line => [line.id, line]))
  return lines.map(({ ticketLineId, productId }) => {
    const line = ticketLineId ? byId.get(ticketLineId) : undefined
    if (line?.productId !== productId) return undefined
    const { productName, productNameAr } = line
    return { productName, productNameAr }
  })
}
