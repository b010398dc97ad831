import { sql } from 'drizzle-orm'
import type { SyncFailure } from '#contract/online.ts'
import {
  type Db,
  isoNow,
  nowMs,
  preparedSql,
  type Reader,
  type Slot,
  updateRow,
} from '#main/runtime/index.ts'
import { onlineOrderOutbox } from '../tables.ts'
import { backOffMs } from './back-off.ts'
import type { DeliveryScope } from './delivery-scope.ts'

// The sale of an online order adds a row here in its own transaction. It is tried until the platform has taken it.

const MAX_WAIT_MS = 30 * 60_000
/** A try that began longer ago was cut off. */
const MAX_TRY_MS = 120_000

export interface WaitingInvoice {
  readonly id: string
  readonly eventId: string
  readonly orderId: string
  readonly kind: string
  readonly payloadJson: string
  readonly attemptCount: number
}

/** Nearly all rows are settled, and only this index leads past them. */
const BY_STATUS = sql`"OnlineOrderOutbox" INDEXED BY "OnlineOrderOutbox_namespace_status_nextRetryAt_idx"`

const selectDue = preparedSql(
  (namespace: Slot<string>, now: Slot<string>, cutOffBefore: Slot<string>) => sql<WaitingInvoice>`
    SELECT "id", "eventId", "orderId", "kind", "payloadJson", "attemptCount"
    FROM ${BY_STATUS}
    WHERE "namespace" = ${namespace} AND "status" IN ('PENDING', 'FAILED', 'SENDING') AND "nextRetryAt" <= ${now}
      AND ("status" <> 'SENDING' OR coalesce("lastAttemptAt", '') < ${cutOffBefore})
    ORDER BY "createdAt", "seq" LIMIT 50`,
)

export const dueInvoices = (db: Reader, { namespace }: DeliveryScope): WaitingInvoice[] =>
  selectDue.all(db, namespace, isoNow(), new Date(nowMs() - MAX_TRY_MS).toISOString())

/** Also those whose try was cut off: only one pass runs at a time. */
export const makeAllDue = (db: Db, { namespace }: DeliveryScope): void =>
  db.transaction(tx => {
    tx.run(sql`
      UPDATE ${BY_STATUS}
      SET "nextRetryAt" = ${new Date(0).toISOString()}, "status" = iif("status" = 'SENDING', 'PENDING', "status")
      WHERE "namespace" = ${namespace} AND "status" IN ('PENDING', 'FAILED', 'SENDING')`)
  })

export const beginTry = (db: Db, { id }: WaitingInvoice): void =>
  db.transaction(tx => updateRow(tx, onlineOrderOutbox, id, { status: 'SENDING', lastAttemptAt: isoNow() }))

/** Without an error, the platform has taken it. */
export function endTry(db: Db, { id, attemptCount }: WaitingInvoice, error?: string): void {
  const nextRetryAt = new Date(nowMs() + backOffMs(attemptCount, MAX_WAIT_MS)).toISOString()
  const outcome =
    error === undefined
      ? ({ status: 'SYNCED', error: null } as const)
      : ({
          status: 'FAILED',
          error: error.slice(0, 200),
          attemptCount: attemptCount + 1,
          nextRetryAt,
        } as const)
  db.transaction(tx => updateRow(tx, onlineOrderOutbox, id, { ...outcome, updatedAt: isoNow() }))
}

const selectCounts = preparedSql(
  (namespace: Slot<string>) => sql<{ pendingPushes: number; failed: number }>`
    SELECT count(*) AS "pendingPushes", count(*) FILTER (WHERE "status" = 'FAILED') AS "failed"
    FROM ${BY_STATUS}
    WHERE "namespace" = ${namespace} AND "status" IN ('PENDING', 'FAILED', 'SENDING')`,
)
/** Those that the platform hasn't taken yet. */
export const countWaiting = (db: Reader, { namespace }: DeliveryScope) =>
  selectCounts.get(db, namespace) ?? { pendingPushes: 0, failed: 0 }

const selectFailed = preparedSql(
  (namespace: Slot<string>) => sql<SyncFailure>`
    SELECT "orderId", "error" FROM ${BY_STATUS}
    WHERE "namespace" = ${namespace} AND "status" = 'FAILED' ORDER BY "updatedAt" DESC LIMIT 20`,
)
export const failedInvoices = (db: Reader, { namespace }: DeliveryScope): SyncFailure[] =>
  selectFailed.all(db, namespace)
