import type { LateChange } from './late-change.ts'
import type { OnlineData } from './online-data.ts'
import { type Line, registerChanges, type SoldLine } from './register-changes.ts'

interface Sold {
  /** Empty unless a cashier has opened the order's ticket. */
  readonly lines: readonly SoldLine[]
  /** Null for a ticket. */
  readonly completedAt: string | null
}

/**
 * What the kitchen makes of an online order: the customer's own items, sold or not, because a sale calls them as the
 * catalog does, and some not at all. What was added later comes last.
 */
export function onlineLines(
  { items, ticket = [] }: OnlineData,
  change: LateChange | undefined,
  sold: Sold,
): Line[] {
  const atRegister = registerChanges(ticket, sold.lines)
  const backSince = change?.backSince ?? null
  const toMake = new Map(change?.toMake.map(item => [dishOf(item), item.quantity]))
  const lines = items.flatMap(item => {
    const dish = dishOf(item)
    const added = Math.min(item.quantity, Math.max(0, toMake.get(dish) ?? 0))
    toMake.set(dish, (toMake.get(dish) ?? 0) - added)
    const written = atRegister.written.find(({ to }) => dishOf(to) === dish)
    const { productName, manualAddition } = item
    const line = {
      productName,
      modifiers: [
        ...(manualAddition ? [{ name: manualAddition, quantity: 1 }] : []),
        ...(written?.modifiers ?? []),
      ],
    }
    return [
      { ...line, quantity: item.quantity - added, ...(backSince && { mark: 'made' as const }) },
      { ...line, quantity: added, mark: 'added' as const },
    ].filter(({ quantity }) => quantity > 0)
  })
  const isMade = backSince !== null && (sold.completedAt ?? backSince) < backSince
  const registered = atRegister.added.map(line => ({
    ...line,
    mark: isMade ? ('made' as const) : ('added' as const),
  }))
  return [...lines, ...registered].sort((a, b) => Number(a.mark === 'added') - Number(b.mark === 'added'))
}

const dishOf = (item: { productName: string; manualAddition?: string | null | undefined }): string =>
  JSON.stringify([item.productName, item.manualAddition ?? null])
