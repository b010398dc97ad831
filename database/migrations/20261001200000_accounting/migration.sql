-- One row, "default".
CREATE TABLE "AccountingSettings" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "enabled" INTEGER NOT NULL DEFAULT 0 CHECK ("enabled" IN (0, 1)),
  "cutoverAt" TEXT,
  "lockedThrough" TEXT,
  "defaultCostCenterId" TEXT
) STRICT;

CREATE TABLE "Account" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "code" TEXT NOT NULL UNIQUE,
  "nameAr" TEXT NOT NULL,
  "nameEn" TEXT NOT NULL,
  "type" TEXT NOT NULL,
  "normalSide" TEXT NOT NULL,
  "parentId" TEXT REFERENCES "Account" ("id"),
  "systemKey" TEXT UNIQUE,
  "isPostable" INTEGER NOT NULL DEFAULT 1 CHECK ("isPostable" IN (0, 1)),
  "isSystem" INTEGER NOT NULL DEFAULT 0 CHECK ("isSystem" IN (0, 1)),
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1))
) STRICT;
CREATE INDEX "Account_parentId_idx" ON "Account" ("parentId");

CREATE TABLE "CostCenter" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "code" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1))
) STRICT;

CREATE TABLE "JournalEntry" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "number" INTEGER NOT NULL UNIQUE,
  "entryDate" TEXT NOT NULL,
  "description" TEXT NOT NULL,
  "sourceType" TEXT NOT NULL,
  "sourceId" TEXT,
  "reversesId" TEXT,
  "reversedById" TEXT,
  "createdByUserId" TEXT,
  "reference" TEXT
) STRICT;
-- Each document has one entry. Manual entries have no source, so any number of them fits.
CREATE UNIQUE INDEX "JournalEntry_source_key" ON "JournalEntry" ("sourceType", "sourceId");
CREATE INDEX "JournalEntry_entryDate_idx" ON "JournalEntry" ("entryDate", "number");

-- A line repeats its entry's date, which never changes: balances are summed from the index alone.
CREATE TABLE "JournalLine" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "entryId" TEXT NOT NULL REFERENCES "JournalEntry" ("id"),
  "accountId" TEXT NOT NULL REFERENCES "Account" ("id"),
  "entryDate" TEXT NOT NULL,
  "debitCents" INTEGER NOT NULL CHECK ("debitCents" >= 0),
  "creditCents" INTEGER NOT NULL CHECK ("creditCents" >= 0),
  "memo" TEXT,
  "partyType" TEXT,
  "partyId" TEXT,
  "costCenterId" TEXT
) STRICT;
CREATE INDEX "JournalLine_entryId_idx" ON "JournalLine" ("entryId");
CREATE INDEX "JournalLine_account_idx"
  ON "JournalLine" ("accountId", "entryDate", "debitCents", "creditCents", "costCenterId");

-- The file is the last column, so that reading its name and size doesn't walk through its megabytes.
CREATE TABLE "JournalAttachment" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "entryId" TEXT NOT NULL UNIQUE REFERENCES "JournalEntry" ("id"),
  "fileName" TEXT NOT NULL,
  "mimeType" TEXT NOT NULL,
  "sizeBytes" INTEGER NOT NULL,
  "createdByUserId" TEXT,
  "data" TEXT NOT NULL
) STRICT;

CREATE TABLE "AccountingPostingFailure" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "sourceType" TEXT NOT NULL,
  "sourceId" TEXT NOT NULL,
  "error" TEXT NOT NULL,
  "attempts" INTEGER NOT NULL DEFAULT 1,
  "updatedAt" TEXT NOT NULL
) STRICT;
CREATE UNIQUE INDEX "AccountingPostingFailure_source_key" ON "AccountingPostingFailure" ("sourceType", "sourceId");

CREATE TABLE "AccountingPeriodClose" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "year" INTEGER NOT NULL,
  "month" INTEGER NOT NULL CHECK ("month" BETWEEN 1 AND 12),
  "closedByUserId" TEXT,
  "closedAt" TEXT NOT NULL,
  "reopenedAt" TEXT,
  "reopenedByUserId" TEXT,
  "reopenReason" TEXT
) STRICT;
CREATE UNIQUE INDEX "AccountingPeriodClose_one_open_key" ON "AccountingPeriodClose" ("year", "month")
  WHERE "reopenedAt" IS NULL;

CREATE TABLE "FixedAsset" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "costCents" INTEGER NOT NULL,
  "salvageCents" INTEGER NOT NULL,
  "usefulLifeMonths" INTEGER NOT NULL,
  "purchaseDate" TEXT NOT NULL,
  "fundedFrom" TEXT NOT NULL,
  "depreciatedMonths" INTEGER NOT NULL,
  "accumulatedCents" INTEGER NOT NULL,
  "status" TEXT NOT NULL,
  "createdAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "BankReconciliation" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "accountId" TEXT NOT NULL REFERENCES "Account" ("id"),
  "statementDate" TEXT NOT NULL,
  "statementBalanceCents" INTEGER NOT NULL,
  "createdByUserId" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "BankReconciliation_accountId_idx" ON "BankReconciliation" ("accountId", "createdAt");

CREATE TABLE "ReconciliationMark" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "journalLineId" TEXT NOT NULL UNIQUE REFERENCES "JournalLine" ("id"),
  "reconciliationId" TEXT NOT NULL REFERENCES "BankReconciliation" ("id")
) STRICT;
CREATE INDEX "ReconciliationMark_reconciliationId_idx" ON "ReconciliationMark" ("reconciliationId");

CREATE TABLE "Budget" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "year" INTEGER NOT NULL,
  "month" INTEGER NOT NULL CHECK ("month" BETWEEN 0 AND 12),
  "accountId" TEXT NOT NULL REFERENCES "Account" ("id"),
  "amountCents" INTEGER NOT NULL CHECK ("amountCents" > 0)
) STRICT;
CREATE UNIQUE INDEX "Budget_period_account_key" ON "Budget" ("year", "month", "accountId");
CREATE INDEX "Budget_accountId_idx" ON "Budget" ("accountId");

-- The documents that wait for their journal entry, under their own ids. The triggers below are the only writers, so
-- no document that is completed while the books are kept can be missed, and a pass looks at nothing else. "step" is
-- the order in which a pass takes them.
CREATE TABLE "PendingPosting" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "step" INTEGER NOT NULL,
  "sourceType" TEXT NOT NULL,
  "documentDate" TEXT NOT NULL
) STRICT;
CREATE INDEX "PendingPosting_step_idx" ON "PendingPosting" ("step", "documentDate");

CREATE TRIGGER "Sale_awaits_posting" AFTER INSERT ON "Sale"
WHEN NEW."status" = 'completed' AND (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
  VALUES (NEW."id", 1, iif(NEW."kind" = 'return', 'sale_return', 'sale'),
    ifnull(NEW."completedAt", NEW."createdAt"));
END;
CREATE TRIGGER "Sale_completed_awaits_posting" AFTER UPDATE OF "status" ON "Sale"
WHEN NEW."status" = 'completed' AND OLD."status" <> 'completed' AND (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
  VALUES (NEW."id", 1, iif(NEW."kind" = 'return', 'sale_return', 'sale'),
    ifnull(NEW."completedAt", NEW."createdAt"));
END;
CREATE TRIGGER "Purchase_awaits_posting" AFTER INSERT ON "Purchase"
WHEN NEW."status" = 'completed' AND (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
  VALUES (NEW."id", 2, iif(NEW."kind" = 'return', 'purchase_return', 'purchase'),
    ifnull(NEW."completedAt", NEW."createdAt"));
END;
CREATE TRIGGER "CustomerPayment_awaits_posting" AFTER INSERT ON "CustomerPayment"
WHEN (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
  VALUES (NEW."id", 3, 'customer_payment', NEW."createdAt");
END;
CREATE TRIGGER "SupplierPayment_awaits_posting" AFTER INSERT ON "SupplierPayment"
WHEN (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
  VALUES (NEW."id", 4, 'supplier_payment', NEW."createdAt");
END;
CREATE TRIGGER "CashTransaction_awaits_posting" AFTER INSERT ON "CashTransaction"
WHEN (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate") VALUES (NEW."id", 5, 'cash_tx', NEW."createdAt");
END;
-- A shift that was counted right has nothing to post.
CREATE TRIGGER "Shift_awaits_posting" AFTER UPDATE OF "status" ON "Shift"
WHEN NEW."status" = 'closed' AND OLD."status" <> 'closed' AND NEW."differenceCents" <> 0
  AND (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate") VALUES (NEW."id", 6, 'shift_diff', NEW."closedAt");
END;
