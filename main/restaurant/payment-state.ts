import type { OrderPayment } from '#contract/restaurant.ts'
import type { sales } from '#main/sales/tables.ts'

type Sale = Pick<typeof sales.$inferSelect, 'status' | 'saleType'>

/** Whether money is still to be collected for an order. `onlineStatus` is what the ordering platform says of it. */
export function paymentState(sale: Sale | null | undefined, onlineStatus: string | undefined): OrderPayment {
  if (sale?.status === 'completed') return sale.saleType === 'credit' ? 'on account' : 'paid'
  return onlineStatus === 'paid' ? 'paid' : 'due'
}
