import type { LateChange } from './late-change.ts'
import type { OnlineData } from './online-data.ts'
import { type Line, registerChanges, type SoldLine } from './register-changes.ts'
import { takeUnits } from './take-units.ts'

interface Sold {
  /** Empty unless a cashier has opened the order's ticket. */
  readonly lines: readonly SoldLine[]
  /** Null for a ticket. */
  readonly completedAt: string | null
}

/**
 * What the kitchen makes of an online order: the customer's own items, sold or not, because a sale calls them as the
 * catalog does. What was added later comes after them, and last what is no longer to be made.
 */
export function onlineLines(
  { items, ticket = [] }: Pick<OnlineData, 'items' | 'ticket'>,
  change: LateChange | undefined,
  sold: Sold,
): Line[] {
  const atRegister = registerChanges(sold.lines.length > 0 ? ticket : [], sold.lines)
  const { toMake = [], backSince = null } = change ?? {}
  const isSoldBefore = backSince !== null && (sold.completedAt ?? backSince) < backSince

  const ordered = items.map((item, place) => ({ ...item, place, modifiers: writtenTo(item) }))
  const removed = atRegister.removed.flatMap(dish => takeUnits(ordered, dish.quantity, isSame(dish)))
  const kept = atRegister.kept.flatMap(({ modifiers, ...dish }) =>
    takeUnits(ordered, dish.quantity, isSame(dish)).map(units => ({ ...units, modifiers })),
  )
  const toCook = [...kept, ...ordered]
  const newestFirst = toCook.toReversed()
  const added = toMake
    .filter(({ quantity }) => quantity > 0)
    .flatMap(item => takeUnits(newestFirst, item.quantity, isSame(item)))
  const cancelled = toMake
    .filter(({ quantity }) => quantity < 0)
    .map((item, place) => ({ ...item, place, quantity: -item.quantity, modifiers: writtenTo(item) }))
  return [
    ...linesOf(toCook, backSince === null ? undefined : 'made'),
    ...linesOf(added, 'added'),
    ...atRegister.added.map(line => ({
      ...line,
      mark: isSoldBefore ? ('made' as const) : ('added' as const),
    })),
    ...(isSoldBefore ? [] : linesOf(removed, 'removed')),
    ...linesOf(cancelled, 'cancelled'),
  ]
}

interface Dish {
  readonly productName: string
  readonly manualAddition?: string | null | undefined
}

const isSame = (dish: Dish) => (other: Dish) =>
  other.productName === dish.productName && (other.manualAddition || null) === (dish.manualAddition || null)

const writtenTo = ({ manualAddition }: Dish): Line['modifiers'] =>
  manualAddition ? [{ name: manualAddition, quantity: 1 }] : []

interface Units extends Pick<Line, 'productName' | 'quantity' | 'modifiers'> {
  /** Of its item in the order. */
  readonly place: number
}

/** Units of one item that are made alike stand in one line. */
function linesOf(units: readonly Units[], mark: Line['mark']): Line[] {
  const lines = new Map<string, Line>()
  for (const { place, productName, modifiers, quantity } of units.toSorted((a, b) => a.place - b.place)) {
    const key = JSON.stringify([place, modifiers])
    const earlier = lines.get(key)?.quantity ?? 0
    if (quantity > 0)
      lines.set(key, { productName, quantity: earlier + quantity, modifiers, ...(mark && { mark }) })
  }
  return [...lines.values()]
}
