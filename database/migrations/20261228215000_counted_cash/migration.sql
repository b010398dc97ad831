-- Cash that no shift expects, such as a debt paid to the owner, and the drawer whose count has explained itself with it.
CREATE TABLE "CountedCash" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "shiftId" TEXT NOT NULL REFERENCES "Shift" ("id"),
  "documentId" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL
) STRICT;
CREATE INDEX "CountedCash_shiftId_idx" ON "CountedCash" ("shiftId", "amountCents");
CREATE INDEX "CountedCash_documentId_idx" ON "CountedCash" ("documentId", "amountCents");
-- A count asks for what came in or for what went out.
DROP INDEX "Sale_without_shift_idx";
CREATE INDEX "Sale_without_shift_idx" ON "Sale" ("kind" = 'return', "completedAt")
  WHERE "status" = 'completed' AND "shiftId" IS NULL;

-- Until now, the first drawer to be counted took all such cash, and the books say so. What they have stays as it is, so
-- that cash is gone for the drawers that are still open, and a count that waits for its entry gets the one it would have.
INSERT INTO "CountedCash" ("id", "shiftId", "documentId", "amountCents")
SELECT lower(hex(randomblob(16))), "shiftId", "documentId", "amountCents" FROM (
  SELECT "documentId", "amountCents", (
    SELECT "id" FROM "Shift" INDEXED BY "Shift_closedAt_idx"
    WHERE "closedAt" >= "cash"."at" AND "openedAt" <= "cash"."at"
    ORDER BY "closedAt", "seq" LIMIT 1) AS "shiftId"
  FROM (
    SELECT "id" AS "documentId", "createdAt" AS "at", "amountCents" FROM "CustomerPayment" WHERE "method" = 'cash'
    UNION ALL
    SELECT "id", "completedAt", iif("kind" = 'return', -1, 1) * (
      SELECT ifnull(sum(iif("method" = 'cash', "amountCents", 0)), 0)
        - max(0, ifnull(sum(iif("method" = 'credit', 0, "amountCents")), 0) - "totalCents")
      FROM "Payment" WHERE "saleId" = "Sale"."id")
    FROM "Sale" WHERE "status" = 'completed' AND "shiftId" IS NULL AND "platformOrderId" IS NULL
  ) AS "cash"
  WHERE "at" >= (
    SELECT min("openedAt") FROM "Shift"
    WHERE "status" = 'open' OR "id" IN (SELECT "id" FROM "PendingPosting" WHERE "sourceType" = 'shift_diff'))
) WHERE "shiftId" IS NOT NULL AND (SELECT "enabled" FROM "AccountingSettings");
