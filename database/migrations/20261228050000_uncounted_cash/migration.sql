-- Cash that was taken or paid while a shift was open and that its count doesn't expect, once for each shift that was
-- open. The books have it already, so it is no part of what a drawer is over or short.
CREATE TABLE "UncountedCash" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "shiftId" TEXT NOT NULL,
  "documentId" TEXT NOT NULL,
  "kind" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL
) STRICT;
CREATE INDEX "UncountedCash_shiftId_idx" ON "UncountedCash" ("shiftId");
CREATE INDEX "UncountedCash_documentId_idx" ON "UncountedCash" ("documentId");

-- What a sale keeps of a cash payment is what was still owed: the rest is change. Some shops leave a shift open for
-- months and sell without one, so these sales are one sum for as long as the same shifts are open.
CREATE TRIGGER "Payment_is_uncounted" AFTER INSERT ON "Payment"
WHEN NEW."method" = 'cash'
BEGIN
  INSERT INTO "UncountedCash" ("id", "shiftId", "documentId", "kind", "amountCents")
  SELECT "document"."id" || ':' || "Shift"."id", "Shift"."id", "document"."id", "document"."kind", "document"."cents"
  FROM (
    SELECT "kind",
      iif("kind" = 'sale', (SELECT group_concat("id", ',' ORDER BY "id") FROM "Shift" WHERE "status" = 'open'), "id")
        AS "id",
      iif("kind" = 'return', -1, 1) * max(0, min(NEW."amountCents", "totalCents" - (
        SELECT ifnull(sum("amountCents"), 0) FROM "Payment"
        WHERE "saleId" = NEW."saleId" AND "seq" < NEW."seq" AND "method" <> 'credit'))) AS "cents"
    FROM "Sale" WHERE "id" = NEW."saleId" AND "shiftId" IS NULL AND "status" = 'completed'
  ) AS "document" CROSS JOIN "Shift"
  WHERE "Shift"."status" = 'open'
  ON CONFLICT ("id") DO UPDATE SET "amountCents" = "amountCents" + excluded."amountCents";
END;
CREATE TRIGGER "CustomerPayment_is_uncounted" AFTER INSERT ON "CustomerPayment"
WHEN NEW."method" = 'cash'
BEGIN
  INSERT INTO "UncountedCash" ("id", "shiftId", "documentId", "kind", "amountCents")
  SELECT NEW."id" || ':' || "id", "id", NEW."id", 'customer_payment', NEW."amountCents"
  FROM "Shift" WHERE "status" = 'open';
END;
CREATE TRIGGER "SupplierPayment_is_uncounted" AFTER INSERT ON "SupplierPayment"
WHEN NEW."method" = 'cash'
BEGIN
  INSERT INTO "UncountedCash" ("id", "shiftId", "documentId", "kind", "amountCents")
  SELECT NEW."id" || ':' || "id", "id", NEW."id", 'supplier_payment', -NEW."amountCents"
  FROM "Shift" WHERE "status" = 'open';
END;
CREATE TRIGGER "CashTransaction_is_uncounted" AFTER INSERT ON "CashTransaction"
BEGIN
  INSERT INTO "UncountedCash" ("id", "shiftId", "documentId", "kind", "amountCents")
  SELECT NEW."id" || ':' || "id", "id", NEW."id", 'cash_tx',
    iif(NEW."kind" IN ('withdrawal', 'expense'), -1, 1) * NEW."amountCents"
  FROM "Shift" WHERE "status" = 'open';
END;
CREATE TRIGGER "JournalLine_is_uncounted" AFTER INSERT ON "JournalLine"
WHEN NEW."accountId" = (SELECT "id" FROM "Account" WHERE "systemKey" = 'cash')
BEGIN
  INSERT INTO "UncountedCash" ("id", "shiftId", "documentId", "kind", "amountCents")
  SELECT NEW."entryId" || ':' || "Shift"."id", "Shift"."id", NEW."entryId", 'entry',
    NEW."debitCents" - NEW."creditCents"
  FROM "JournalEntry" CROSS JOIN "Shift"
  WHERE "JournalEntry"."id" = NEW."entryId"
    AND "JournalEntry"."sourceType" IN ('manual', 'asset_acquisition', 'asset_disposal')
    AND "Shift"."status" = 'open'
  ON CONFLICT ("id") DO UPDATE SET "amountCents" = "amountCents" + excluded."amountCents";
END;

-- A shift that was counted right may still be over or short.
DROP TRIGGER "Shift_awaits_posting";
CREATE TRIGGER "Shift_awaits_posting" AFTER UPDATE OF "status" ON "Shift"
WHEN NEW."status" = 'closed' AND OLD."status" <> 'closed' AND (SELECT "enabled" FROM "AccountingSettings")
  AND (NEW."differenceCents" <> 0 OR EXISTS (SELECT 1 FROM "UncountedCash" WHERE "shiftId" = NEW."id"))
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate") VALUES (NEW."id", 6, 'shift_diff', NEW."closedAt");
END;
CREATE TRIGGER "Shift_ends_without_books" AFTER UPDATE OF "status" ON "Shift"
WHEN NEW."status" = 'closed' AND NOT ifnull((SELECT "enabled" FROM "AccountingSettings"), 0)
BEGIN
  DELETE FROM "UncountedCash" WHERE "shiftId" = NEW."id";
END;
