-- "cursor" stays below an event that couldn't be stored, and reading goes on behind "readUpTo".
ALTER TABLE "OnlineOrderSyncState" ADD COLUMN "readUpTo" INTEGER NOT NULL DEFAULT 0;
UPDATE "OnlineOrderSyncState" SET "readUpTo" = "cursor";
-- One row has it: the connection in use.
ALTER TABLE "OnlineOrderSyncState" ADD COLUMN "isCurrent" INTEGER NOT NULL DEFAULT 0;

-- Customers who collect their order pay at the hand-over: such an order is billed by itself.
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "kind" TEXT NOT NULL DEFAULT 'dine-in';
-- When its sale was last tried, so that orders whose sale always fails don't keep the others waiting.
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "triedAt" TEXT;

-- The inbox keeps every order for good. These hold only what is still to be done.
CREATE INDEX "OnlineOrderInbox_paid_idx" ON "OnlineOrderInbox" ("namespace", "triedAt", "eventSeq")
  WHERE "saleId" IS NULL AND "state" IN ('RECEIVED', 'CLAIMED') AND "paymentStatus" = 'paid';
CREATE INDEX "OnlineOrderInbox_collect_idx" ON "OnlineOrderInbox" ("namespace", "triedAt", "eventSeq")
  WHERE "saleId" IS NULL AND "state" IN ('RECEIVED', 'CLAIMED') AND "paymentStatus" <> 'paid'
    AND "remoteStatus" <> 'cancelled' AND "kind" = 'drive-thru';
CREATE INDEX "OnlineOrderInbox_trouble_idx" ON "OnlineOrderInbox" ("namespace")
  WHERE "error" IS NOT NULL OR "state" = 'REVIEW';
CREATE INDEX "OnlineOrderInbox_namespace_idx" ON "OnlineOrderInbox" ("namespace");

CREATE TABLE "OnlineOrderHeldEvent" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "namespace" TEXT NOT NULL,
  "eventSeq" INTEGER NOT NULL,
  "orderId" TEXT,
  "error" TEXT NOT NULL,
  "askedAt" TEXT NOT NULL,
  UNIQUE ("namespace", "eventSeq")
) STRICT;
CREATE INDEX "OnlineOrderHeldEvent_askedAt_idx" ON "OnlineOrderHeldEvent" ("namespace", "askedAt", "eventSeq");

-- An order can be in the inbox under several connections, after the device was registered anew. Its invoice is told
-- once, over the one in use.
DROP TRIGGER "OnlineOrder_sale_insert";
CREATE TRIGGER "OnlineOrder_sale_insert" AFTER INSERT ON "Sale"
WHEN NEW."status" = 'completed' AND NEW."platformOrderId" IS NOT NULL
BEGIN
  INSERT INTO "OnlineOrderOutbox"
    ("id", "eventId", "namespace", "orderId", "kind", "payloadJson", "nextRetryAt", "createdAt", "updatedAt")
  SELECT lower(hex(randomblob(16))), lower(hex(randomblob(16))), "inbox"."namespace", "orderId", 'invoice.completed',
    json_object('saleId', NEW."id"), NEW."completedAt", NEW."completedAt", NEW."completedAt"
  FROM "OnlineOrderInbox" AS "inbox"
  LEFT JOIN "OnlineOrderSyncState" AS "connection" ON "connection"."namespace" = "inbox"."namespace"
  WHERE "orderId" = NEW."platformOrderId"
  ORDER BY "isCurrent" DESC, "inbox"."seq" DESC LIMIT 1;
END;

DROP TRIGGER "OnlineOrder_sale_update";
CREATE TRIGGER "OnlineOrder_sale_update" AFTER UPDATE OF "status" ON "Sale"
WHEN NEW."status" = 'completed' AND OLD."status" <> 'completed' AND NEW."platformOrderId" IS NOT NULL
BEGIN
  INSERT INTO "OnlineOrderOutbox"
    ("id", "eventId", "namespace", "orderId", "kind", "payloadJson", "nextRetryAt", "createdAt", "updatedAt")
  SELECT lower(hex(randomblob(16))), lower(hex(randomblob(16))), "inbox"."namespace", "orderId", 'invoice.completed',
    json_object('saleId', NEW."id"), NEW."completedAt", NEW."completedAt", NEW."completedAt"
  FROM "OnlineOrderInbox" AS "inbox"
  LEFT JOIN "OnlineOrderSyncState" AS "connection" ON "connection"."namespace" = "inbox"."namespace"
  WHERE "orderId" = NEW."platformOrderId"
  ORDER BY "isCurrent" DESC, "inbox"."seq" DESC LIMIT 1;
END;
