CREATE TABLE "Customer" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "phone" TEXT,
  "vatNumber" TEXT,
  "crNumber" TEXT,
  "street" TEXT,
  "buildingNumber" TEXT,
  "district" TEXT,
  "city" TEXT,
  "postalCode" TEXT,
  "creditLimitCents" INTEGER NOT NULL DEFAULT 0,
  "balanceCents" INTEGER NOT NULL DEFAULT 0,
  "isActive" INTEGER NOT NULL DEFAULT 1,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "Customer_name_idx" ON "Customer" ("name");

CREATE TABLE "Sale" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "invoiceNumber" TEXT UNIQUE,
  "platformOrderId" TEXT UNIQUE,
  "status" TEXT NOT NULL,
  "kind" TEXT NOT NULL DEFAULT 'sale',
  "saleType" TEXT NOT NULL,
  "cashierUserId" TEXT NOT NULL REFERENCES "User" ("id"),
  "shiftId" TEXT REFERENCES "Shift" ("id"),
  "customerId" TEXT REFERENCES "Customer" ("id"),
  "originalSaleId" TEXT REFERENCES "Sale" ("id"),
  "returnReason" TEXT,
  "subtotalCents" INTEGER NOT NULL,
  "discountCents" INTEGER NOT NULL,
  "taxCents" INTEGER NOT NULL,
  "totalCents" INTEGER NOT NULL,
  "amountPaidCents" INTEGER NOT NULL DEFAULT 0,
  "changeCents" INTEGER NOT NULL DEFAULT 0,
  "notes" TEXT,
  "suspendedLabel" TEXT,
  "templateLayout" TEXT,
  "invoiceKind" TEXT,
  "completedAt" TEXT,
  "cancelledAt" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;
-- holds all that the invoice list filters by, so that a search never reads the table
CREATE INDEX "Sale_status_completedAt_idx"
  ON "Sale" ("status", "completedAt", "seq", "kind", "invoiceNumber", "cashierUserId", "customerId");
CREATE INDEX "Sale_cashierUserId_idx" ON "Sale" ("cashierUserId");
CREATE INDEX "Sale_shiftId_idx" ON "Sale" ("shiftId");
CREATE INDEX "Sale_customerId_completedAt_idx" ON "Sale" ("customerId", "completedAt");
CREATE INDEX "Sale_originalSaleId_idx" ON "Sale" ("originalSaleId");

CREATE TABLE "SaleLineItem" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "saleId" TEXT NOT NULL REFERENCES "Sale" ("id"),
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "productSku" TEXT NOT NULL,
  "productName" TEXT NOT NULL,
  "quantity" INTEGER NOT NULL,
  "unitPriceCents" INTEGER NOT NULL,
  "discountCents" INTEGER NOT NULL DEFAULT 0,
  "taxRateBps" INTEGER NOT NULL,
  "taxCategory" TEXT NOT NULL DEFAULT 'S',
  "taxExemptionCode" TEXT,
  "taxCents" INTEGER NOT NULL,
  "lineTotalCents" INTEGER NOT NULL
) STRICT;
CREATE INDEX "SaleLineItem_saleId_idx" ON "SaleLineItem" ("saleId");
CREATE INDEX "SaleLineItem_productId_idx" ON "SaleLineItem" ("productId");

-- "optionId" is no foreign key: options are replaced whenever their group is saved.
CREATE TABLE "SaleLineModifier" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "saleLineItemId" TEXT NOT NULL REFERENCES "SaleLineItem" ("id") ON DELETE CASCADE,
  "optionId" TEXT,
  "nameSnapshot" TEXT NOT NULL,
  "quantity" INTEGER NOT NULL,
  "unitPriceCents" INTEGER NOT NULL
) STRICT;
CREATE INDEX "SaleLineModifier_saleLineItemId_idx" ON "SaleLineModifier" ("saleLineItemId");

CREATE TABLE "Payment" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "saleId" TEXT NOT NULL REFERENCES "Sale" ("id"),
  "method" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL,
  "reference" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "Payment_saleId_idx" ON "Payment" ("saleId");

CREATE TABLE "CustomerPayment" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "customerId" TEXT NOT NULL REFERENCES "Customer" ("id"),
  "saleId" TEXT REFERENCES "Sale" ("id"),
  "method" TEXT NOT NULL,
  "amountCents" INTEGER NOT NULL,
  "reference" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "CustomerPayment_customerId_createdAt_idx" ON "CustomerPayment" ("customerId", "createdAt");
CREATE INDEX "CustomerPayment_saleId_idx" ON "CustomerPayment" ("saleId");
