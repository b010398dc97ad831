CREATE TABLE "ProductSupplier" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "supplierId" TEXT NOT NULL REFERENCES "Supplier" ("id"),
  "productId" TEXT NOT NULL REFERENCES "Product" ("id")
) STRICT;
CREATE UNIQUE INDEX "ProductSupplier_supplierId_productId_key" ON "ProductSupplier" ("supplierId", "productId");
CREATE INDEX "ProductSupplier_productId_idx" ON "ProductSupplier" ("productId");

CREATE TABLE "SupplierPayment" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "supplierId" TEXT NOT NULL REFERENCES "Supplier" ("id"),
  "purchaseId" TEXT REFERENCES "Purchase" ("id"),
  "method" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL,
  "reference" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "SupplierPayment_supplierId_createdAt_idx" ON "SupplierPayment" ("supplierId", "createdAt");
CREATE INDEX "SupplierPayment_purchaseId_idx" ON "SupplierPayment" ("purchaseId");
CREATE INDEX "SupplierPayment_createdAt_idx" ON "SupplierPayment" ("createdAt");

-- The file is the last column, so that reading its name and size doesn't walk through its megabytes.
CREATE TABLE "ProcurementAttachment" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "supplierId" TEXT REFERENCES "Supplier" ("id"),
  "purchaseId" TEXT REFERENCES "Purchase" ("id"),
  "fileName" TEXT NOT NULL,
  "mimeType" TEXT NOT NULL,
  "sizeBytes" INTEGER NOT NULL,
  "sha256" TEXT NOT NULL,
  "dataBase64" TEXT NOT NULL,
  CHECK (("supplierId" IS NULL) <> ("purchaseId" IS NULL))
) STRICT;
CREATE INDEX "ProcurementAttachment_supplierId_idx" ON "ProcurementAttachment" ("supplierId");
CREATE INDEX "ProcurementAttachment_purchaseId_idx" ON "ProcurementAttachment" ("purchaseId");

CREATE INDEX "Purchase_completedAt_idx" ON "Purchase" ("completedAt", "id");
CREATE INDEX "Purchase_kind_createdAt_idx" ON "Purchase" ("status", "kind", "createdAt");
-- The headline figures are summed from this index alone: a row carries its supplier's whole snapshot.
CREATE INDEX "Purchase_totals_idx" ON "Purchase" ("status", "kind", "totalCents", "amountPaidCents");
CREATE INDEX "Purchase_supplierInvoiceNumber_idx" ON "Purchase" ("supplierId", "supplierInvoiceNumber");
