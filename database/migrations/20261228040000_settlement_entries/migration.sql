-- An entry that closes a year or pays its VAT: what was earned and owed in a period is summed up without it, and
-- without what reverses it.
ALTER TABLE "JournalEntry" ADD COLUMN "isSettlement" INTEGER NOT NULL DEFAULT 0 CHECK ("isSettlement" IN (0, 1));
CREATE INDEX "JournalEntry_isSettlement_idx" ON "JournalEntry" ("id") WHERE "isSettlement" = 1;

UPDATE "JournalEntry" SET "isSettlement" = 1 WHERE "sourceType" = 'year_close';
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'manual'
  AND EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id"
      AND ("systemKey" = 'vat_output' AND "debitCents" > 0 OR "systemKey" = 'vat_input' AND "creditCents" > 0)
  )
  AND NOT EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "type" IN ('revenue', 'expense')
  );
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'reversal'
  AND "reversesId" IN (SELECT "id" FROM "JournalEntry" WHERE "isSettlement" = 1);
