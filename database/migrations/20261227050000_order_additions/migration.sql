-- What has changed in an order that the kitchen had begun, or that had its invoice already. One row for each order:
-- whichever connection delivered it, the change is the same.
CREATE TABLE "OnlineOrderChange" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "orderId" TEXT NOT NULL UNIQUE,
  "kitchenOrderId" TEXT NOT NULL,
  "toMakeJson" TEXT NOT NULL,
  "backSince" TEXT,
  "unsettledJson" TEXT
) STRICT;
CREATE INDEX "OnlineOrderChange_kitchenOrderId_idx" ON "OnlineOrderChange" ("kitchenOrderId");
CREATE INDEX "OnlineOrderChange_unsettled_idx" ON "OnlineOrderChange" ("kitchenOrderId")
  WHERE "unsettledJson" IS NOT NULL;

-- A payment on the platform can be its answer to the invoice that was reported.
CREATE INDEX "OnlineOrderOutbox_orderId_idx" ON "OnlineOrderOutbox" ("orderId");

-- The lines with which the order's ticket was opened: what the cashier adds to them is for the kitchen too.
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "ticketJson" TEXT;
