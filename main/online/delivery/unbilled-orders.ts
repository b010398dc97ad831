import { type SQL, sql } from 'drizzle-orm'
import { type Db, preparedSql, type Slot } from '#main/runtime/index.ts'
import type { DeliveryScope } from './delivery-scope.ts'

/** Those tried least recently go first, so that orders whose sale always fails don't keep the others waiting. */
const IN_TURN = sql`ORDER BY "triedAt", "eventSeq" LIMIT 5`

/** What was handed over for cash is sold as it was then. */
const WAS_NOT_TAKEN = sql`
  NOT EXISTS (
    SELECT 1 FROM "OnlineOrderHandOver" AS "handOver"
    WHERE "handOver"."orderId" = "order"."orderId" AND "handOver"."status" <> 'at register'
  )`

// The inbox keeps every order for good: INDEXED BY pins the plans to those without a sale or with an open ticket, and
// the conditions repeat those of the indexes.
const selectUnbilled = (index: string, isMeant: (deviceId: Slot<string>) => SQL) =>
  preparedSql(
    (namespace: Slot<string>, deviceId: Slot<string>, heldIds: Slot<string>) => sql<{ id: string }>`
      SELECT "id" FROM (
        SELECT * FROM (
          SELECT "id", "triedAt", "eventSeq" FROM "OnlineOrderInbox" AS "order" INDEXED BY ${sql.identifier(index)}
          WHERE "namespace" = ${namespace} AND "saleId" IS NULL AND "state" IN ('RECEIVED', 'CLAIMED')
            AND "paidElsewhereAt" IS NULL AND ${WAS_NOT_TAKEN}
            AND ${isMeant(deviceId)}
          ${IN_TURN}
        )
        UNION ALL
        SELECT "order"."id", "triedAt", "eventSeq" FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"
        CROSS JOIN "OnlineOrderInbox" AS "order" INDEXED BY "OnlineOrderInbox_saleId_idx"
          ON "order"."saleId" = "Sale"."id"
        WHERE "Sale"."status" = 'suspended' AND "namespace" = ${namespace} AND "state" IN ('CLAIMED', 'LINKED')
          AND "Sale"."id" NOT IN (SELECT "value" FROM json_each(${heldIds})) AND ${WAS_NOT_TAKEN}
          AND ${isMeant(deviceId)}
      )
      ${IN_TURN}`,
  )

const selectPaid = selectUnbilled(
  'OnlineOrderInbox_paid_idx',
  () => sql`"paymentStatus" = 'paid' AND "remoteStatus" <> 'cancelled'`,
)

const selectHandedOver = selectUnbilled(
  'OnlineOrderInbox_collect_idx',
  deviceId => sql`
    "paymentStatus" <> 'paid' AND "remoteStatus" <> 'cancelled' AND "order"."kind" = 'drive-thru'
    AND "handedOverBefore" = 0
    AND ("state" = 'RECEIVED' OR "processingDeviceId" IS NULL OR "processingDeviceId" = ${deviceId})
    AND EXISTS (
      SELECT 1 FROM "RestaurantOrder" AS "kitchen"
      WHERE "kitchen"."id" = "kitchenOrderId" AND "orderType" <> 'dine-in' AND "placedBefore" IS NULL
        AND ("remoteStatus" = 'completed' OR "kitchen"."status" = 'completed')
    )
    AND "payloadJson" ->> '$.status' <> 'cancelled'`,
)

const selectPolled = selectUnbilled(
  'OnlineOrderInbox_paid_idx',
  () => sql`
    "paymentStatus" = 'paid' AND "remoteStatus" <> 'cancelled'
    AND NOT EXISTS (
      SELECT 1 FROM "RestaurantOrder" AS "kitchen"
      WHERE "kitchen"."id" = "kitchenOrderId" AND "kitchen"."status" = 'cancelled' AND "servedAt" IS NULL
    )`,
)

/** Up to five orders that were paid online, by their rows. Those that were cancelled before they were served aren't sold. */
export const paidOrders = (db: Db, { namespace, deviceId }: DeliveryScope) =>
  selectPaid.all(db, namespace, deviceId, '[]')

/** The same for polled orders, whose platform also hears what the kitchen has cancelled. */
export const paidPolledOrders = (db: Db, { namespace, deviceId }: DeliveryScope) =>
  selectPolled.all(db, namespace, deviceId, '[]')

/**
 * Up to five unpaid orders that the customer has collected since the connection began, which means that the money was
 * taken in cash; without the tickets that are held, and without what was cancelled then.
 */
export const handedOverOrders = (
  db: Db,
  { namespace, deviceId }: DeliveryScope,
  heldIds: readonly string[],
) => selectHandedOver.all(db, namespace, deviceId, JSON.stringify(heldIds))
