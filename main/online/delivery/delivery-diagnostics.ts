/*
 * Counts one connection's orders that still await payment and gathers the failures to show for it.
 * Both are read afresh from the database at each call, and the failures are joined by source:
 * invoices, held events, unsettled changes, then at most 20 inbox orders, newest first.
 */
import { sql } from 'drizzle-orm'
import type { SyncFailure } from '#contract/online.ts'
import { AWAITS_PAYMENT } from '#main/restaurant/index.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { unsettledFailures } from '../changes/unsettled-changes.ts'
import type { DeliveryScope } from './delivery-scope.ts'
import { heldFailures } from './held-events.ts'
import { failedInvoices } from './invoice-outbox.ts'

/**
 * The halves can't overlap: the first takes orders without a sale, the second those whose sale is
 * still suspended. Three unopened orders and two open tickets make 5, and an order with a
 * completed sale is in neither.
 */
const countAwaited = preparedSql(
  (namespace: Slot<string>) => sql<{ total: number }>`
    SELECT (
      SELECT count(*) FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_unbilled_idx"
      WHERE "saleId" IS NULL AND ${AWAITS_PAYMENT} AND "namespace" = ${namespace}
    ) + (
      SELECT count(*) FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"
      CROSS JOIN "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_saleId_idx" ON "saleId" = "Sale"."id"
      WHERE "Sale"."status" = 'suspended' AND ${AWAITS_PAYMENT} AND "namespace" = ${namespace}
    ) AS "total"`,
)

// the condition is the index's own
const selectTroubled = preparedSql(
  (namespace: Slot<string>) => sql<SyncFailure>`
    SELECT "orderId", coalesce("error", 'HISTORICAL_ORDER_REQUIRES_RECONCILIATION') AS "error"
    FROM "OnlineOrderInbox" INDEXED BY "OnlineOrderInbox_trouble_idx"
    WHERE "namespace" = ${namespace} AND ("error" IS NOT NULL OR "state" = 'REVIEW')
    ORDER BY "seq" DESC LIMIT 20`,
)

/** Orders that await payment, and what needs a look: invoices, events and orders that failed. */
export const deliveryDiagnostics = (db: Reader, scope: DeliveryScope) => ({
  pendingOrders: countAwaited.get(db, scope.namespace)?.total ?? 0,
  failures: [
    ...failedInvoices(db, scope),
    ...heldFailures(db, scope),
    ...unsettledFailures(db),
    ...selectTroubled.all(db, scope.namespace),
  ],
})
