-- A supplier's history and statement are read in this order, a page or a slice at a time.
CREATE INDEX "Purchase_supplierId_completedAt_idx" ON "Purchase" ("supplierId", "completedAt");
