-- VAT that was paid together with a fine or a rounding difference: it was taken off against another balance, and no sale
-- or expense was taken back with it.
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'manual' AND "isSettlement" = 0
  AND EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id"
      AND ("systemKey" = 'vat_output' AND "debitCents" > 0 OR "systemKey" = 'vat_input' AND "creditCents" > 0)
  )
  AND NOT EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id"
      AND ("type" = 'revenue' AND "debitCents" > 0 OR "type" = 'expense' AND "creditCents" > 0)
  )
  AND (
    SELECT count(DISTINCT "accountId") FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "type" NOT IN ('revenue', 'expense')
  ) > 1;
-- VAT that was open before the books began.
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'manual' AND "isSettlement" = 0
  AND EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "systemKey" IN ('vat_output', 'vat_input')
  )
  AND EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "systemKey" = 'opening_balance'
  )
  AND NOT EXISTS (
    SELECT 1 FROM "JournalLine" JOIN "Account" ON "Account"."id" = "accountId"
    WHERE "entryId" = "JournalEntry"."id" AND "type" IN ('revenue', 'expense')
  );
UPDATE "JournalEntry" SET "isSettlement" = 1
WHERE "sourceType" = 'reversal' AND "isSettlement" = 0
  AND "reversesId" IN (SELECT "id" FROM "JournalEntry" WHERE "isSettlement" = 1);
