-- IF NOT EXISTS throughout: this migration runs again when its record says that it didn't finish.

CREATE TABLE IF NOT EXISTS "OnlineOrderSyncState" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "namespace" TEXT NOT NULL UNIQUE,
  "serverUrl" TEXT NOT NULL,
  "deviceId" TEXT NOT NULL,
  "tenantId" TEXT NOT NULL,
  "branchId" TEXT NOT NULL,
  "cursor" INTEGER NOT NULL DEFAULT 0,
  "lastSyncedAt" TEXT,
  "lastError" TEXT,
  "attemptCount" INTEGER NOT NULL DEFAULT 0
) STRICT;

-- "kitchenOrderId" and "saleId" are no foreign keys: an order is stored even if what it names is gone.
CREATE TABLE IF NOT EXISTS "OnlineOrderInbox" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "namespace" TEXT NOT NULL,
  "orderId" TEXT NOT NULL,
  "tenantId" TEXT NOT NULL,
  "branchId" TEXT NOT NULL,
  "deviceId" TEXT NOT NULL,
  "eventSeq" INTEGER NOT NULL,
  "payloadJson" TEXT NOT NULL,
  "kitchenOrderId" TEXT NOT NULL,
  "saleId" TEXT,
  "remoteStatus" TEXT NOT NULL,
  "paymentStatus" TEXT NOT NULL,
  "processingDeviceId" TEXT,
  "claimToken" TEXT,
  "state" TEXT NOT NULL,
  "error" TEXT,
  "receivedAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL,
  UNIQUE ("namespace", "orderId")
) STRICT;
CREATE INDEX IF NOT EXISTS "OnlineOrderInbox_orderId_idx" ON "OnlineOrderInbox" ("orderId");
CREATE INDEX IF NOT EXISTS "OnlineOrderInbox_saleId_idx" ON "OnlineOrderInbox" ("saleId");
CREATE INDEX IF NOT EXISTS "OnlineOrderInbox_kitchenOrderId_idx" ON "OnlineOrderInbox" ("kitchenOrderId");

CREATE TABLE IF NOT EXISTS "OnlineOrderDeliveryAck" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "namespace" TEXT NOT NULL,
  "eventId" TEXT NOT NULL,
  "eventSeq" INTEGER NOT NULL,
  "acknowledgedAt" TEXT,
  UNIQUE ("namespace", "eventId")
) STRICT;
CREATE INDEX IF NOT EXISTS "OnlineOrderDeliveryAck_unconfirmed_idx"
  ON "OnlineOrderDeliveryAck" ("namespace", "eventSeq") WHERE "acknowledgedAt" IS NULL;

CREATE TABLE IF NOT EXISTS "OnlineOrderOutbox" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "eventId" TEXT NOT NULL UNIQUE,
  "namespace" TEXT NOT NULL,
  "orderId" TEXT NOT NULL,
  "kind" TEXT NOT NULL,
  "payloadJson" TEXT NOT NULL,
  "status" TEXT NOT NULL DEFAULT 'PENDING',
  "attemptCount" INTEGER NOT NULL DEFAULT 0,
  "nextRetryAt" TEXT NOT NULL,
  "lastAttemptAt" TEXT,
  "error" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;
CREATE INDEX IF NOT EXISTS "OnlineOrderOutbox_namespace_status_nextRetryAt_idx"
  ON "OnlineOrderOutbox" ("namespace", "status", "nextRetryAt");

-- The platform hears of the invoice of each order in the inbox. The triggers use SQLite's own functions only, so
-- that any connection can write a sale.
CREATE TRIGGER IF NOT EXISTS "OnlineOrder_sale_insert" AFTER INSERT ON "Sale"
WHEN NEW."status" = 'completed' AND NEW."platformOrderId" IS NOT NULL
BEGIN
  INSERT INTO "OnlineOrderOutbox"
    ("id", "eventId", "namespace", "orderId", "kind", "payloadJson", "nextRetryAt", "createdAt", "updatedAt")
  SELECT lower(hex(randomblob(16))), lower(hex(randomblob(16))), "namespace", "orderId", 'invoice.completed',
    json_object('saleId', NEW."id"), NEW."completedAt", NEW."completedAt", NEW."completedAt"
  FROM "OnlineOrderInbox" WHERE "orderId" = NEW."platformOrderId";
END;

CREATE TRIGGER IF NOT EXISTS "OnlineOrder_sale_update" AFTER UPDATE OF "status" ON "Sale"
WHEN NEW."status" = 'completed' AND OLD."status" <> 'completed' AND NEW."platformOrderId" IS NOT NULL
BEGIN
  INSERT INTO "OnlineOrderOutbox"
    ("id", "eventId", "namespace", "orderId", "kind", "payloadJson", "nextRetryAt", "createdAt", "updatedAt")
  SELECT lower(hex(randomblob(16))), lower(hex(randomblob(16))), "namespace", "orderId", 'invoice.completed',
    json_object('saleId', NEW."id"), NEW."completedAt", NEW."completedAt", NEW."completedAt"
  FROM "OnlineOrderInbox" WHERE "orderId" = NEW."platformOrderId";
END;
