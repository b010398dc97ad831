import type { Db } from '../database/index.ts'

// the same statements as the migrations', for a file that lost the table; a test compares the two
const SYNC_OUTBOX_DDL = `
CREATE TABLE IF NOT EXISTS "SyncEvent" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "eventId" TEXT NOT NULL,
  "entityType" TEXT NOT NULL,
  "entityId" TEXT NOT NULL,
  "operation" TEXT NOT NULL,
  "payloadJson" TEXT NOT NULL,
  "occurredAt" TEXT NOT NULL,
  "status" TEXT NOT NULL DEFAULT 'PENDING',
  "attemptCount" INTEGER NOT NULL DEFAULT 0,
  "nextRetryAt" TEXT NOT NULL,
  "lastAttemptAt" TEXT,
  "syncedAt" TEXT,
  "error" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE UNIQUE INDEX IF NOT EXISTS "SyncEvent_eventId_key" ON "SyncEvent" ("eventId");
CREATE INDEX IF NOT EXISTS "SyncEvent_status_nextRetryAt_idx" ON "SyncEvent" ("status", "nextRetryAt");
CREATE INDEX IF NOT EXISTS "SyncEvent_entityType_entityId_idx" ON "SyncEvent" ("entityType", "entityId");
CREATE INDEX IF NOT EXISTS "SyncEvent_createdAt_idx" ON "SyncEvent" ("createdAt");
CREATE INDEX IF NOT EXISTS "SyncEvent_waiting_idx" ON "SyncEvent" ("seq", "nextRetryAt")
  WHERE "status" IN ('PENDING', 'FAILED');
CREATE INDEX IF NOT EXISTS "SyncEvent_status_lastAttemptAt_idx" ON "SyncEvent" ("status", "lastAttemptAt")
  WHERE "lastAttemptAt" IS NOT NULL;
`

/** Creates the outbox table and its indexes if they are missing. */
export const ensureSyncOutboxSchema = (db: Db): void => db.execute(SYNC_OUTBOX_DDL)
