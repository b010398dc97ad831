-- The last year that was closed. The lock doesn't tell it: closing all its months moves no profit.
ALTER TABLE "AccountingSettings" ADD COLUMN "closedYear" INTEGER;
UPDATE "AccountingSettings" SET "closedYear" = (
  SELECT max(CAST("sourceId" AS INTEGER)) FROM "JournalEntry" WHERE "sourceType" = 'year_close');
