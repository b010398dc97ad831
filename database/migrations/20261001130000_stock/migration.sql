CREATE TABLE "StockBalance" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL UNIQUE REFERENCES "Product" ("id"),
  "quantityOnHand" INTEGER NOT NULL DEFAULT 0
) STRICT;

-- "seq" is the order in which movements are valued and posted. The actor is no foreign key:
-- "system" has no row in "User".
CREATE TABLE "InventoryMovement" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "type" TEXT NOT NULL,
  "quantityDelta" INTEGER NOT NULL,
  "unitCostCents" INTEGER,
  "valueCents" INTEGER,
  "purchaseLineId" TEXT,
  "batchId" TEXT,
  "referenceType" TEXT,
  "referenceId" TEXT,
  "actorUserId" TEXT,
  "notes" TEXT,
  "condition" TEXT,
  "expiresAt" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "InventoryMovement_productId_createdAt_idx" ON "InventoryMovement" ("productId", "createdAt");
CREATE INDEX "InventoryMovement_createdAt_idx" ON "InventoryMovement" ("createdAt");
CREATE INDEX "InventoryMovement_type_createdAt_idx" ON "InventoryMovement" ("type", "createdAt");
CREATE INDEX "InventoryMovement_referenceId_idx" ON "InventoryMovement" ("referenceId");

CREATE TABLE "ProductBatch" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "quantityOnHand" INTEGER NOT NULL CHECK ("quantityOnHand" >= 0),
  "unitCostCents" INTEGER,
  "condition" TEXT NOT NULL DEFAULT 'good',
  "expiresAt" TEXT,
  "producedAt" TEXT,
  "batchNumber" TEXT,
  "receivedAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "ProductBatch_productId_receivedAt_idx" ON "ProductBatch" ("productId", "receivedAt");
-- partial index: empty batches are kept, and soon outnumber the others
CREATE INDEX "ProductBatch_in_stock_idx" ON "ProductBatch" ("productId", "expiresAt", "condition", "quantityOnHand")
  WHERE "quantityOnHand" > 0;

CREATE TABLE "ProductCostState" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL UNIQUE REFERENCES "Product" ("id"),
  "quantity" INTEGER NOT NULL,
  "valueCents" INTEGER NOT NULL,
  "returnedUnits" INTEGER NOT NULL DEFAULT 0
) STRICT;

CREATE TABLE "StocktakeSession" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "label" TEXT NOT NULL,
  "status" TEXT NOT NULL DEFAULT 'open',
  "notes" TEXT,
  "actorUserId" TEXT,
  "completedAt" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

-- "balanceWhenCounted": stock moves while it is being counted
CREATE TABLE "StocktakeLine" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "stocktakeId" TEXT NOT NULL REFERENCES "StocktakeSession" ("id"),
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "expectedQty" INTEGER NOT NULL,
  "countedQty" INTEGER,
  "balanceWhenCounted" INTEGER,
  UNIQUE ("stocktakeId", "productId")
) STRICT;
