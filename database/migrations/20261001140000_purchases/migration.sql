CREATE TABLE "Supplier" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "supplierNumber" TEXT,
  "name" TEXT NOT NULL,
  "phone" TEXT,
  "email" TEXT,
  "profileJson" TEXT,
  "taxIdentity" TEXT,
  "balanceCents" INTEGER NOT NULL DEFAULT 0,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "Purchase" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "invoiceNumber" TEXT,
  "kind" TEXT NOT NULL,
  "status" TEXT NOT NULL,
  "requestKey" TEXT UNIQUE,
  "requestHash" TEXT NOT NULL,
  "supplierId" TEXT NOT NULL REFERENCES "Supplier" ("id"),
  "actorUserId" TEXT NOT NULL REFERENCES "User" ("id"),
  "originalPurchaseId" TEXT REFERENCES "Purchase" ("id"),
  "supplierInvoiceNumber" TEXT,
  "invoiceDate" TEXT,
  "receivedAt" TEXT,
  "dueAt" TEXT,
  "branchName" TEXT,
  "warehouseName" TEXT,
  "supplierSnapshotJson" TEXT,
  "additionalCostCents" INTEGER NOT NULL DEFAULT 0,
  "additionalTaxCents" INTEGER NOT NULL DEFAULT 0,
  "additionalRecoverableTaxCents" INTEGER NOT NULL DEFAULT 0,
  "returnReason" TEXT,
  "supplierCreditNoteNumber" TEXT,
  "subtotalCents" INTEGER NOT NULL,
  "discountCents" INTEGER NOT NULL,
  "taxCents" INTEGER NOT NULL,
  "totalCents" INTEGER NOT NULL,
  "amountPaidCents" INTEGER NOT NULL DEFAULT 0,
  "notes" TEXT,
  "completedAt" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "Purchase_supplierId_idx" ON "Purchase" ("supplierId");
CREATE INDEX "Purchase_originalPurchaseId_idx" ON "Purchase" ("originalPurchaseId");
CREATE INDEX "Purchase_createdAt_idx" ON "Purchase" ("createdAt");

CREATE TABLE "PurchaseLineItem" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "purchaseId" TEXT NOT NULL REFERENCES "Purchase" ("id"),
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "productSku" TEXT NOT NULL,
  "productName" TEXT NOT NULL,
  "productBarcode" TEXT,
  "unitName" TEXT,
  "quantity" INTEGER NOT NULL,
  "unitPriceCents" INTEGER NOT NULL,
  "discountCents" INTEGER NOT NULL,
  "taxRateBps" INTEGER NOT NULL,
  "taxCents" INTEGER NOT NULL,
  "lineTotalCents" INTEGER NOT NULL,
  "vatRecoveryBps" INTEGER,
  "recoverableTaxCents" INTEGER,
  "inventoryCostCents" INTEGER,
  "producedAt" TEXT,
  "expiresAt" TEXT,
  "batchNumber" TEXT
) STRICT;
CREATE INDEX "PurchaseLineItem_purchaseId_idx" ON "PurchaseLineItem" ("purchaseId");
CREATE INDEX "PurchaseLineItem_productId_idx" ON "PurchaseLineItem" ("productId");

CREATE TABLE "PurchaseInvoiceSequence" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "prefix" TEXT NOT NULL DEFAULT 'PUR',
  "nextNumber" INTEGER NOT NULL DEFAULT 1
) STRICT;
