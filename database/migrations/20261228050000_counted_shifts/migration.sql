-- A shift that was counted as expected is short all the same if a debt was paid into its drawer.
DROP TRIGGER "Shift_awaits_posting";
CREATE TRIGGER "Shift_awaits_posting" AFTER UPDATE OF "status" ON "Shift"
WHEN NEW."status" = 'closed' AND OLD."status" <> 'closed' AND (SELECT "enabled" FROM "AccountingSettings")
BEGIN
  INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate") VALUES (NEW."id", 6, 'shift_diff', NEW."closedAt");
END;

-- For the cash that was in a drawer when it was counted, though its shift didn't expect it.
CREATE INDEX "Sale_without_shift_idx" ON "Sale" ("completedAt") WHERE "status" = 'completed' AND "shiftId" IS NULL;
CREATE INDEX "CustomerPayment_cash_idx" ON "CustomerPayment" ("createdAt") WHERE "method" = 'cash';
CREATE INDEX "Shift_closedAt_idx" ON "Shift" ("closedAt");
