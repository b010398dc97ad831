-- An entry that closes a year or pays its VAT: what was earned and owed in a period is summed up without it, and
-- without what reverses it.
ALTER TABLE "JournalEntry" ADD COLUMN "isSettlement" INTEGER NOT NULL DEFAULT 0 CHECK ("isSettlement" IN (0, 1));
CREATE INDEX "JournalEntry_isSettlement_idx" ON "JournalEntry" ("id") WHERE "isSettlement" = 1;

UPDATE "JournalEntry" SET "isSettlement" = 1 WHERE "sourceType" = 'year_close';
-- The rule for entries by hand is that of entries/settles-vat.ts.
UPDATE "JournalEntry" SET "isSettlement" = 1 WHERE "id" IN (
  SELECT "entryId"
  FROM "JournalLine"
  JOIN "JournalEntry" ON "JournalEntry"."id" = "entryId" AND "sourceType" = 'manual'
  JOIN "Account" ON "Account"."id" = "accountId"
  GROUP BY "entryId"
  HAVING CASE
    WHEN max("type" IN ('revenue', 'expense')) = 0 THEN
      max("systemKey" = 'vat_output' AND "debitCents" > 0 OR "systemKey" = 'vat_input' AND "creditCents" > 0)
      OR max("systemKey" = 'opening_balance') AND max("systemKey" IN ('vat_output', 'vat_input'))
    ELSE
      max("systemKey" = 'vat_output' AND "debitCents" > 0 OR "systemKey" = 'vat_input' AND "creditCents" > 0)
      AND NOT max("type" = 'revenue' AND "debitCents" > 0 OR "type" = 'expense' AND "creditCents" > 0)
      AND count(DISTINCT iif("type" IN ('revenue', 'expense'), NULL, "accountId")) > 1
  END
);
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'reversal'
  AND "reversesId" IN (SELECT "id" FROM "JournalEntry" WHERE "isSettlement" = 1);
