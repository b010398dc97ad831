/*
 * Finds hand-overs that still wait for cash and have no order among the polled ones, and keeps the
 * newest stored order of each as polled, except where its state is REVIEW.
 */
import { sql } from 'drizzle-orm'
import { type Db, preparedSql, type Slot } from '#main/runtime/index.ts'
import { orderIn } from '../delivery/delivered-orders.ts'
import { WAITING_HAND_OVERS } from '../hand-over/unsold-hand-overs.ts'
import { keepPolled, newestOfKitchenOrder, POLLED } from './polled-orders.ts'

/**
 * One call takes at most 20, so 45 such hand-overs need at least three calls.
 */
const selectUnknown = preparedSql(
  (polled: Slot<string>) => sql<{ kitchenOrderId: string }>`
    SELECT "kitchenOrderId" FROM ${WAITING_HAND_OVERS}
    WHERE NOT EXISTS (
      SELECT 1 FROM "OnlineOrderInbox" AS "order"
      WHERE "order"."namespace" = ${polled} AND "order"."orderId" = "handOver"."orderId"
    )
    LIMIT 20`,
)

/** Takes over the orders that were handed over for cash, and whose sale durable delivery never came to. */
export const adoptHandOvers = (db: Db): void => {
  // Looked up before the transaction, so a call that finds nothing starts none.
  const unknown = selectUnknown.all(db, POLLED.namespace)
  if (unknown.length === 0) return
  db.transaction(tx => {
    for (const { kitchenOrderId } of unknown) {
      const order = newestOfKitchenOrder(tx, kitchenOrderId)
      if (order && order.state !== 'REVIEW') keepPolled(tx, orderIn(order), kitchenOrderId)
    }
  })
}
