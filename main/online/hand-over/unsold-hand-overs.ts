import { sql } from 'drizzle-orm'
import { type Db, preparedSql, type Slot } from '#main/runtime/index.ts'
import type { DeliveryScope } from '../delivery/delivery-scope.ts'

// the first condition is the index's own
const selectUnsold = preparedSql(
  (namespace: Slot<string>) => sql<{ id: string }>`
    SELECT "order"."id" FROM "OnlineOrderHandOver" AS "handOver" INDEXED BY "OnlineOrderHandOver_unsold_idx"
    CROSS JOIN "OnlineOrderInbox" AS "order"
      ON "order"."namespace" = ${namespace} AND "order"."orderId" = "handOver"."orderId"
    WHERE "handOver"."status" IN ('waiting', 'other device') AND "handOver"."status" = 'waiting' AND "order"."state" <> 'REVIEW'
    ORDER BY "order"."triedAt", "handOver"."seq" LIMIT 20`,
)

/** Orders that were handed over for cash and have no sale yet, by their rows. Those tried least recently go first. */
export const unsoldHandOvers = (db: Db, { namespace }: DeliveryScope) => selectUnsold.all(db, namespace)
