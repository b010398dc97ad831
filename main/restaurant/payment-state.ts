import type { OrderPayment } from '#contract/restaurant.ts'
import type { sales } from '#main/sales/tables.ts'

type Sale = Pick<typeof sales.$inferSelect, 'status' | 'saleType'>

/**
 * Whether money is still to be collected for an order. `onlineStatus` is what the ordering platform says of it; `isTaken`:
 * staff have its cash, and the invoice is still to come.
 */
export function paymentState(
  sale: Sale | null | undefined,
  onlineStatus: string | undefined,
  { isTaken }: { readonly isTaken: boolean },
): OrderPayment {
  if (sale?.status === 'completed') return sale.saleType === 'credit' ? 'on account' : 'paid'
  if (isTaken) return 'taken in cash'
  return onlineStatus === 'paid' ? 'paid' : 'due'
}
