import type { OnlineStatus } from '#contract/online.ts'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { ORDER_TRANSITIONS } from '#main/restaurant/index.ts'

// The platform says "received" where the kitchen says "pending". All other statuses have the same name.

export const toPosStatus = (status: OnlineStatus): RestaurantOrderStatus =>
  status === 'received' ? 'pending' : status

export const toOnlineStatus = (status: RestaurantOrderStatus): OnlineStatus =>
  status === 'pending' ? 'received' : status

const ROAD: readonly RestaurantOrderStatus[] = ['pending', 'preparing', 'ready', 'completed']

/** The steps that lead from one kitchen status to another; none where the kitchen would have to go back. */
export function pathBetween(
  from: RestaurantOrderStatus,
  to: RestaurantOrderStatus,
): readonly RestaurantOrderStatus[] {
  if (to === 'cancelled') return ORDER_TRANSITIONS[from].includes(to) ? [to] : []
  const start = ROAD.indexOf(from)
  return start < 0 ? [] : ROAD.slice(start + 1, ROAD.indexOf(to) + 1)
}
