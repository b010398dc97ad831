-- The history of returns is searched, counted and summed in these alone; a sale or a purchase never writes to them.
CREATE INDEX "Sale_returns_idx"
  ON "Sale" ("completedAt", "seq", "invoiceNumber", "returnReason", "customerId", "totalCents")
  WHERE "status" = 'completed' AND "kind" = 'return';
CREATE INDEX "Purchase_returns_idx"
  ON "Purchase" ("completedAt", "seq", "invoiceNumber", "notes", "supplierId", "totalCents")
  WHERE "status" = 'completed' AND "kind" = 'return';
