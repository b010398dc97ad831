CREATE TABLE "RestaurantArea" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "nameAr" TEXT,
  "sortOrder" INTEGER NOT NULL DEFAULT 0,
  "isActive" INTEGER NOT NULL DEFAULT 1
) STRICT;

CREATE TABLE "RestaurantTable" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "areaId" TEXT REFERENCES "RestaurantArea" ("id"),
  "code" TEXT NOT NULL UNIQUE,
  "name" TEXT,
  "seats" INTEGER,
  "sortOrder" INTEGER NOT NULL DEFAULT 0,
  "isActive" INTEGER NOT NULL DEFAULT 1
) STRICT;
CREATE INDEX "RestaurantTable_areaId_idx" ON "RestaurantTable" ("areaId");

-- No foreign keys: "openedByUserId" may be "system", and an order whose sale is missing is listed without one.
CREATE TABLE "RestaurantOrder" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "tableId" TEXT REFERENCES "RestaurantTable" ("id"),
  "orderType" TEXT NOT NULL,
  "status" TEXT NOT NULL DEFAULT 'pending',
  "label" TEXT,
  "notes" TEXT,
  "openedByUserId" TEXT,
  "saleId" TEXT UNIQUE,
  "openedAt" TEXT NOT NULL,
  "firedAt" TEXT,
  "readyAt" TEXT,
  "completedAt" TEXT
) STRICT;
CREATE INDEX "RestaurantOrder_tableId_idx" ON "RestaurantOrder" ("tableId");
-- holds only the open orders, however many have been closed
CREATE INDEX "RestaurantOrder_open_idx" ON "RestaurantOrder" ("tableId")
  WHERE "status" IN ('pending', 'preparing', 'ready');
