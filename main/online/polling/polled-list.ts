import { sql } from 'drizzle-orm'
import type { OnlineOrderMapping } from '#contract/online.ts'
import { AWAITED_ORDERS } from '#main/restaurant/index.ts'
import { preparedSql, type Reader } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { listedOrder } from '../order/listed-order.ts'
import { openFirst } from '../order/open-first.ts'

const selectAwaited = preparedSql(() => sql<{ awaitedId: string }>`SELECT "awaitedId" FROM ${AWAITED_ORDERS}`)

export function listPolled(db: Reader, store: Pick<OnlineOrdersStore, 'listMappings'>): OnlineOrderMapping[] {
  const ids = new Set(selectAwaited.all(db).map(({ awaitedId }) => awaitedId))
  const newest = store.listMappings()
  const awaited = newest.filter(({ kitchenOrderId }) => ids.has(kitchenOrderId))
  return openFirst(awaited, newest).map(order => listedOrder(db, order))
}
