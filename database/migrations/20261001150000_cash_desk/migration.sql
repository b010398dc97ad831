CREATE TABLE "ShiftSettings" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "requireShiftForSales" INTEGER NOT NULL DEFAULT 1
) STRICT;

CREATE TABLE "Shift" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "status" TEXT NOT NULL DEFAULT 'open',
  "cashierUserId" TEXT NOT NULL REFERENCES "User" ("id"),
  "closedByUserId" TEXT REFERENCES "User" ("id"),
  "openingCashCents" INTEGER NOT NULL,
  "expectedCashCents" INTEGER,
  "actualCashCents" INTEGER,
  "differenceCents" INTEGER,
  "salesCount" INTEGER NOT NULL DEFAULT 0,
  "salesTotalCents" INTEGER NOT NULL DEFAULT 0,
  "cashSalesCents" INTEGER NOT NULL DEFAULT 0,
  "notes" TEXT,
  "openedAt" TEXT NOT NULL,
  "closedAt" TEXT
) STRICT;
CREATE INDEX "Shift_cashierUserId_openedAt_idx" ON "Shift" ("cashierUserId", "openedAt");
CREATE INDEX "Shift_closedByUserId_idx" ON "Shift" ("closedByUserId");
CREATE INDEX "Shift_openedAt_idx" ON "Shift" ("openedAt");
CREATE UNIQUE INDEX "Shift_one_open_key" ON "Shift" ("cashierUserId") WHERE "status" = 'open';

CREATE TABLE "CashRegister" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "isActive" INTEGER NOT NULL DEFAULT 1
) STRICT;

CREATE TABLE "CashSession" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "registerId" TEXT NOT NULL REFERENCES "CashRegister" ("id"),
  "status" TEXT NOT NULL DEFAULT 'open',
  "openedByUserId" TEXT NOT NULL REFERENCES "User" ("id"),
  "closedByUserId" TEXT REFERENCES "User" ("id"),
  "openingBalanceCents" INTEGER NOT NULL,
  "expectedBalanceCents" INTEGER,
  "actualBalanceCents" INTEGER,
  "differenceCents" INTEGER,
  "notes" TEXT,
  "openedAt" TEXT NOT NULL,
  "closedAt" TEXT
) STRICT;
CREATE INDEX "CashSession_registerId_openedAt_idx" ON "CashSession" ("registerId", "openedAt");
CREATE INDEX "CashSession_openedByUserId_idx" ON "CashSession" ("openedByUserId");
CREATE INDEX "CashSession_closedByUserId_idx" ON "CashSession" ("closedByUserId");
CREATE UNIQUE INDEX "CashSession_one_open_key" ON "CashSession" ("registerId") WHERE "status" = 'open';

CREATE TABLE "CashTransaction" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "sessionId" TEXT NOT NULL REFERENCES "CashSession" ("id"),
  "kind" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL,
  "taxCents" INTEGER NOT NULL DEFAULT 0,
  "recoverableTaxCents" INTEGER NOT NULL DEFAULT 0,
  "reference" TEXT,
  "notes" TEXT,
  "actorUserId" TEXT NOT NULL REFERENCES "User" ("id"),
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "CashTransaction_sessionId_idx" ON "CashTransaction" ("sessionId");
CREATE INDEX "CashTransaction_actorUserId_idx" ON "CashTransaction" ("actorUserId");
CREATE INDEX "CashTransaction_createdAt_idx" ON "CashTransaction" ("createdAt");
