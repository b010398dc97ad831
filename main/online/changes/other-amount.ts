import { owedAmount } from '#main/sales/index.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'

/** What an order costs beside its dishes; negative if there is a discount. */
export function otherCentsOf(order: Pick<NormalizedOnlineOrder, 'items' | 'totalCents'>): number {
  const { feesCents, discountCents } = owedAmount(order)
  return feesCents - discountCents
}
