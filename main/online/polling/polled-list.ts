/*
 * Lists the polled orders from two sources: the store's records, and the inbox for awaited kitchen
 * orders that no record holds any more. The awaited ones are sorted by arrival, newest first, and
 * merged with the records before each is prepared for listing.
 */
import { sql } from 'drizzle-orm'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { AWAITED_ORDERS } from '#main/restaurant/index.ts'
import { preparedSql, type Reader } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { toMapping } from '../delivery/delivered-list.ts'
import { listedOrder } from '../order/listed-order.ts'
import { openFirst } from '../order/open-first.ts'
import { newestOfKitchenOrder, POLLED } from './polled-orders.ts'

const selectAwaited = preparedSql(() => sql<{ awaitedId: string }>`SELECT "awaitedId" FROM ${AWAITED_ORDERS}`)

type Records = Pick<OnlineOrdersStore, 'listMappings' | 'findByKitchenOrder'>

export function listPolled(db: Reader, store: Records): OnlineOrderMapping[] {
  // `flatMap` takes a found record as one entry, while an empty array from the inbox lookup drops
  // the order.
  const awaited = selectAwaited
    .all(db)
    .flatMap(({ awaitedId }) => store.findByKitchenOrder(awaitedId) ?? polledEarlier(db, awaitedId))
    .sort((a, b) => b.receivedAt.localeCompare(a.receivedAt))
  return openFirst(awaited, store.listMappings()).map(order => listedOrder(db, order))
}

/** The records hold the newest orders alone, and money may be due for an older one. */
function polledEarlier(db: Reader, kitchenOrderId: string): OnlineOrderMapping[] {
  const order = newestOfKitchenOrder(db, kitchenOrderId)
  // An order that durable delivery brought last, or that isn't in the inbox, is left out here.
  if (order?.namespace !== POLLED.namespace) return []
  // `syncState` is taken off, so that these entries go out without it.
  const { syncState, ...mapping } = toMapping(order)
  return [mapping]
}
