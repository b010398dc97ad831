import type { KnownOrder } from '../changes/note-change.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import type { NormalizedOnlineOrder } from '../order/platform-order.ts'
import { platformTime } from '../order/platform-time.ts'
import { orderOf } from '../polling/order-record.ts'

/** What the polling knew of an order, before the platform had durable delivery. */
export interface PolledBefore {
  /** Whatever the platform says of an earlier time is no news. */
  readonly until: string | null
  readonly known?: KnownOrder
}

export function polledBefore(
  store: Pick<OnlineOrdersStore, 'findMapping' | 'position'>,
  order: NormalizedOnlineOrder,
): PolledBefore {
  const record = store.findMapping(order.orderId)
  const { cursor } = store.position
  if (!record) return { until: cursor }
  // a connection that was saved anew has forgotten how far the polling had come
  const until = cursor ?? platformTime(record.updatedAt)
  // records hold no payment method
  const known = { ...order, ...orderOf(record), updatedAt: until }
  return { until, known: { order: known, kitchenOrderId: record.kitchenOrderId } }
}

export const isPolledBefore = ({ updatedAt }: NormalizedOnlineOrder, { until }: PolledBefore): boolean =>
  updatedAt !== null && until !== null && updatedAt < until
