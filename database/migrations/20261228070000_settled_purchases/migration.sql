-- What is due of a purchase follows from the later ones of its supplier, which are read in these alone.
DROP INDEX "Purchase_supplierId_idx";
CREATE INDEX "Purchase_settlement_idx"
  ON "Purchase" ("supplierId", "kind", "seq", "id", "totalCents", "amountPaidCents");
DROP INDEX "Purchase_originalPurchaseId_idx";
CREATE INDEX "Purchase_originalPurchaseId_idx" ON "Purchase" ("originalPurchaseId", "totalCents");
