import { sql } from 'drizzle-orm'
import type { CloudSyncStatus } from '#contract/remote.ts'
import { type Db, SYNC_EVENTS_BY_STATUS } from '#main/runtime/index.ts'

// A shop that was never registered has a million waiting events. To count them would hold the till for 50 ms.

/** The value in the event of this status that was attempted last. */
const latest = (column: string, status: 'SYNCED' | 'FAILED' | 'PENDING', after = sql`''`) => sql`
  (SELECT ${sql.identifier(column)} FROM "SyncEvent" INDEXED BY "SyncEvent_status_lastAttemptAt_idx"
  WHERE "status" = ${status} AND "lastAttemptAt" > ${after} ORDER BY "lastAttemptAt" DESC LIMIT 1)`

const LAST_ANSWERED = sql`
  max(ifnull(${latest('lastAttemptAt', 'SYNCED')}, ''), ifnull(${latest('lastAttemptAt', 'FAILED')}, ''))`

export async function outboxStatus(db: Db): Promise<Omit<CloudSyncStatus, 'enabled'>> {
  const [[status]] = await db.readApart(sql<Required<Omit<CloudSyncStatus, 'enabled'>>>`
    SELECT
      (SELECT count(*) FROM ${SYNC_EVENTS_BY_STATUS} WHERE "status" IN ('PENDING', 'SYNCING')) AS "pending",
      (SELECT count(*) FROM ${SYNC_EVENTS_BY_STATUS} WHERE "status" = 'FAILED') AS "failed",
      ${latest('syncedAt', 'SYNCED')} AS "lastSyncedAt",
      -- why the last push got no answer, or else why the server refused an event
      ifnull(${latest('error', 'PENDING', LAST_ANSWERED)}, ${latest('error', 'FAILED')}) AS "lastError"`)
  return status ?? {}
}

export async function countPending(db: Db): Promise<number> {
  const [[row]] = await db.readApart(
    sql<{
      pending: number
    }>`SELECT count(*) AS "pending" FROM ${SYNC_EVENTS_BY_STATUS} WHERE "status" = 'PENDING'`,
  )
  return row?.pending ?? 0
}
