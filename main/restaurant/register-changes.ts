import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import type { TicketLine } from './online-data.ts'

export type Line = RestaurantOrderDetail['lines'][number]

export interface SoldLine extends Line {
  readonly productId: string
}

interface RegisterChanges {
  /** Dishes that the customer hadn't ordered. */
  readonly added: readonly Line[]
  /** What was written to a dish that the customer had ordered. */
  readonly written: readonly { readonly to: TicketLine; readonly modifiers: Line['modifiers'] }[]
}

/** What the cashier has added to a customer's order. Whatever was taken out of the cart is left to the customer's order. */
export function registerChanges(ticket: readonly TicketLine[], sold: readonly SoldLine[]): RegisterChanges {
  const open = [...ticket]
  const take = (isMeant: (line: TicketLine) => boolean): TicketLine | undefined => {
    const place = open.findIndex(isMeant)
    return place < 0 ? undefined : open.splice(place, 1)[0]
  }
  const unchanged = sold.map(({ productId, modifiers }) =>
    take(line => line.productId === productId && line.addition === (modifiers[0]?.name ?? null)),
  )
  const pairs = sold.map((line, place) => ({
    line,
    ordered: unchanged[place] ?? take(({ productId }) => productId === line.productId),
  }))
  return {
    added: pairs.flatMap(({ line: { productId, ...line }, ordered }) => {
      if (!ordered) return line
      const { productName, quantity } = ordered
      const more = line.quantity - quantity
      return more > 0 ? { productName, quantity: more, modifiers: line.modifiers } : []
    }),
    written: pairs.flatMap(({ line, ordered }) => {
      const modifiers = line.modifiers.filter(({ name }) => name !== ordered?.addition)
      return ordered && modifiers.length > 0 ? { to: ordered, modifiers } : []
    }),
  }
}
