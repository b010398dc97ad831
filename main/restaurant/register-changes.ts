import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import type { TicketLine } from './online-data.ts'
import { takeUnits } from './take-units.ts'

export type Line = RestaurantOrderDetail['lines'][number]

export interface SoldLine extends Line {
  readonly productId: string
  readonly unitPriceCents: number
}

/** Units of a dish that the customer ordered. */
interface OrderedUnits extends Pick<TicketLine, 'productName' | 'manualAddition'> {
  quantity: number
}

interface RegisterChanges {
  /** With the options that they were sold with. */
  readonly kept: (OrderedUnits & Pick<Line, 'modifiers'>)[]
  readonly removed: OrderedUnits[]
  /** What the customer hadn't ordered. */
  readonly added: Line[]
}

/** What a cashier has made of a customer's order, from opening its ticket to selling it. */
export function registerChanges(ticket: readonly TicketLine[], sold: readonly SoldLine[]): RegisterChanges {
  const removed = ticket.map(line => ({ ...line, traits: traitsOf(line, line.addition) }))
  const kept: RegisterChanges['kept'] = []
  const added = sold.map(line => ({ ...line, traits: traitsOf(line, line.modifiers.at(-1)?.name ?? null) }))
  // the most alike find each other first: a cashier can change all but the product
  for (const count of [4, 3, 2, 1])
    for (const line of added) {
      const isAlike = ({ traits }: { readonly traits: readonly unknown[] }) =>
        traits.slice(0, count).every((trait, place) => trait === line.traits[place])
      for (const units of takeUnits(removed, line.quantity, isAlike)) {
        kept.push({ ...units, modifiers: inFull(line.modifiers, units) })
        line.quantity -= units.quantity
        // the catalog may call it otherwise
        Object.assign(line, { productName: units.productName, productNameAr: null })
      }
    }
  return {
    kept,
    removed,
    added: added
      .filter(({ quantity }) => quantity > 0)
      .map(({ productId, unitPriceCents, traits, ...line }) => line),
  }
}

type Traits = Pick<TicketLine, 'productId' | 'unitPriceCents' | 'quantity'>

/** By which a line of the ticket is found again, the most telling one first. */
const traitsOf = ({ productId, unitPriceCents, quantity }: Traits, addition: string | null) => [
  productId,
  unitPriceCents,
  addition,
  quantity,
]

/** A sale cuts off what a customer has written at length. */
const inFull = (modifiers: Line['modifiers'], { addition, manualAddition }: TicketLine): Line['modifiers'] =>
  modifiers.map(each =>
    manualAddition && each.name === addition ? { name: manualAddition, quantity: each.quantity } : each,
  )
