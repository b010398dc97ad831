-- What staff have handed over for cash, which only this device knows. Orders from before have none, and go on as they did.
CREATE TABLE "OnlineOrderHandOver" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "orderId" TEXT NOT NULL UNIQUE,
  "kitchenOrderId" TEXT NOT NULL UNIQUE REFERENCES "RestaurantOrder" ("id"),
  "orderJson" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL,
  "shiftId" TEXT REFERENCES "Shift" ("id"),
  "userId" TEXT,
  "handedOverAt" TEXT NOT NULL,
  "status" TEXT NOT NULL
    CHECK ("status" IN ('at register', 'waiting', 'sold', 'other device', 'ended'))
) STRICT;
-- Nearly all are sold, and these indexes lead past them.
CREATE INDEX "OnlineOrderHandOver_unsold_idx" ON "OnlineOrderHandOver" ("status", "kitchenOrderId")
  WHERE "status" IN ('waiting', 'other device');
CREATE INDEX "OnlineOrderHandOver_shiftId_idx" ON "OnlineOrderHandOver" ("shiftId", "status");
CREATE INDEX "OnlineOrderHandOver_at_register_idx" ON "OnlineOrderHandOver" ("orderId") WHERE "status" = 'at register';
-- For the drawers that are counted while nobody can tell which of them has the cash.
CREATE INDEX "OnlineOrderHandOver_without_shift_idx" ON "OnlineOrderHandOver" ("handedOverAt") WHERE "shiftId" IS NULL;
