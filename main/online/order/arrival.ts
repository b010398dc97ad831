/*
 * Dates an order that has just come in by the device's own clock, and says whether it was placed
 * before the database's restore time, before the connection began, or neither.
 */
import type { PlacedBefore } from '#contract/restaurant.ts'
import type { Reader } from '#main/runtime/index.ts'
import { restoredAt } from '#main/settings/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import type { NormalizedOnlineOrder } from './platform-order.ts'

/** What the kitchen is told of an order that is new to it. */
export interface Arrival {
  /** When the customer ordered. */
  readonly openedAt: string
  readonly placedBefore: PlacedBefore | null
}

export function arrivalOf(
  db: Reader,
  { clock, connectedSince }: Pick<OnlineOrdersStore, 'clock' | 'connectedSince'>,
  { createdAt }: Pick<NormalizedOnlineOrder, 'createdAt'>,
): Arrival {
  const openedAt = clock.here(createdAt)
  // The times are compared as texts, which works only while they share one ISO format in UTC. A
  // missing time never counts as later.
  const isBefore = (time: string | null | undefined) => Boolean(time && openedAt < time)
  // The restore is asked about first, so an order older than both times is reported as 'restore'.
  if (isBefore(restoredAt(db))) return { openedAt, placedBefore: 'restore' }
  return { openedAt, placedBefore: isBefore(connectedSince) ? 'connection' : null }
}
