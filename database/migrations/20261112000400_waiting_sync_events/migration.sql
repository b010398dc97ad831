-- The outbox keeps every event for good. The first index leads to those that wait, in the order they are sent; the
-- second to the latest attempts.
CREATE INDEX IF NOT EXISTS "SyncEvent_waiting_idx" ON "SyncEvent" ("seq", "nextRetryAt")
  WHERE "status" IN ('PENDING', 'FAILED');
CREATE INDEX IF NOT EXISTS "SyncEvent_status_lastAttemptAt_idx" ON "SyncEvent" ("status", "lastAttemptAt")
  WHERE "lastAttemptAt" IS NOT NULL;
