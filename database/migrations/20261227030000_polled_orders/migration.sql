-- Polled orders stand in the inbox too, under the namespace 'polling'. Nobody takes a report of their invoices.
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
  WHERE "orderId" = NEW."platformOrderId" AND "inbox"."namespace" <> 'polling'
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
  WHERE "orderId" = NEW."platformOrderId" AND "inbox"."namespace" <> 'polling'
  ORDER BY "isCurrent" DESC, "inbox"."seq" DESC LIMIT 1;
END;
