import { sql } from 'drizzle-orm'
import { UNSOLD_HAND_OVERS } from '#main/restaurant/index.ts'
import { type Db, preparedSql, type Slot } from '#main/runtime/index.ts'
import type { DeliveryScope } from '../delivery/delivery-scope.ts'

/** The hand-overs that wait for a sale of this device, for a FROM. */
export const WAITING_HAND_OVERS = sql`
  (SELECT "seq", "orderId", "kitchenOrderId" FROM ${UNSOLD_HAND_OVERS} AND "status" = 'waiting') AS "handOver"`

const selectUnsold = preparedSql(
  (namespace: Slot<string>) => sql<{ id: string }>`
    SELECT "order"."id" FROM ${WAITING_HAND_OVERS}
    CROSS JOIN "OnlineOrderInbox" AS "order"
      ON "order"."namespace" = ${namespace} AND "order"."orderId" = "handOver"."orderId"
    WHERE "order"."state" <> 'REVIEW'
    ORDER BY "order"."triedAt", "handOver"."seq" LIMIT 20`,
)

/** Orders that were handed over for cash and have no sale yet, by their rows. Those tried least recently go first. */
export const unsoldHandOvers = (db: Db, { namespace }: DeliveryScope) => selectUnsold.all(db, namespace)
