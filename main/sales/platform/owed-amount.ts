import { sumOf } from '#common/sum-of.ts'
import type { PlatformOrderItem, PlatformOrderSaleInput } from './platform-order.ts'

interface OwedAmount {
  readonly items: readonly PlatformOrderItem[]
  /** What the customer owes beyond the items, such as for the delivery. */
  readonly feesCents: number
  /** What the platform has taken off. */
  readonly discountCents: number
}

/** Splits what the customer owes, which can be more or less than the items come to. */
export function owedAmount({
  items,
  totalCents,
}: Pick<PlatformOrderSaleInput, 'items' | 'totalCents'>): OwedAmount {
  const beyondCents = totalCents - sumOf(items, item => item.lineTotalCents)
  const [dearest] = items.toSorted((a, b) => b.lineTotalCents - a.lineTotalCents)
  if (dearest && isRounding(beyondCents, items) && dearest.lineTotalCents + beyondCents >= 0) {
    const lineTotalCents = dearest.lineTotalCents + beyondCents
    const rounded = items.map(item => (item === dearest ? { ...item, lineTotalCents } : item))
    return { items: rounded, feesCents: 0, discountCents: 0 }
  }
  return { items, feesCents: Math.max(0, beyondCents), discountCents: Math.max(0, -beyondCents) }
}

/** Each unit's price can be half a halala off, which is neither a fee nor a discount. */
const isRounding = (cents: number, items: readonly PlatformOrderItem[]): boolean =>
  Math.abs(cents) <= sumOf(items, item => item.quantity) / 2
