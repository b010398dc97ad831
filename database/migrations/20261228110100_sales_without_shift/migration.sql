-- For the cash that was in a drawer when it was counted, though its shift didn't expect it.
CREATE INDEX "Sale_without_shift_idx" ON "Sale" ("completedAt") WHERE "status" = 'completed' AND "shiftId" IS NULL;
