import { sql } from 'drizzle-orm'
import { shortened } from '#common/shortened.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'

/** The error of an order that was paid by a method of which nobody has said how its money counts. */
export const UNKNOWN_PAYMENT_METHOD = 'PAYMENT_METHOD_REQUIRES_REVIEW'

/** Such an order is sold once a person has said it. The conditions are those of the index. */
export const ASKS_FOR_PAYMENT = sql`
  "state" = 'REVIEW' AND "error" = 'PAYMENT_METHOD_REQUIRES_REVIEW' AND "paymentStatus" = 'paid'
  AND "remoteStatus" <> 'cancelled' AND "paidElsewhereAt" IS NULL`

const MAX_LENGTH = 60

const selectMethod = preparedSql(
  (kitchenOrderId: Slot<string>) => sql<{ method: string | null }>`
    SELECT "payloadJson" ->> '$.paymentMethod' AS "method"
    FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_kitchenOrderId_idx"
    WHERE "kitchenOrderId" = ${kitchenOrderId} AND ${ASKS_FOR_PAYMENT} LIMIT 1`,
)

/** The method by which such an order was paid, as people see it: empty if the platform names none. */
export function readAskedPayment(db: Reader, kitchenOrderId: string): string | undefined {
  const asked = selectMethod.get(db, kitchenOrderId)
  return asked && shortened((asked.method ?? '').replace(/[\s_]+/g, ' ').trim(), MAX_LENGTH)
}
