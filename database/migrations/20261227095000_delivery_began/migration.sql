-- Null for connections from before this was noted: they go on as they did.
ALTER TABLE "OnlineOrderSyncState" ADD COLUMN "startedAt" TEXT;
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "handedOverBefore" INTEGER NOT NULL DEFAULT 0;

-- Orders whose cash is never collected by itself may be many, and would stay in the index for good.
DROP INDEX "OnlineOrderInbox_collect_idx";
CREATE INDEX "OnlineOrderInbox_collect_idx" ON "OnlineOrderInbox" ("namespace", "triedAt", "eventSeq")
  WHERE "saleId" IS NULL AND "state" IN ('RECEIVED', 'CLAIMED') AND "paymentStatus" <> 'paid'
    AND "remoteStatus" <> 'cancelled' AND "kind" = 'drive-thru'
    AND "paidElsewhereAt" IS NULL AND "handedOverBefore" = 0;
