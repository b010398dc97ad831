CREATE TABLE "CompanyProfile" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "legalName" TEXT,
  "address" TEXT,
  "phone" TEXT,
  "email" TEXT,
  "taxId" TEXT,
  "vatNumber" TEXT,
  "crNumber" TEXT,
  "postalCode" TEXT,
  "footerText" TEXT,
  "logoData" TEXT,
  "logoMimeType" TEXT,
  "buildingNumber" TEXT,
  "street" TEXT,
  "district" TEXT,
  "city" TEXT
) STRICT;

CREATE TABLE "SystemSettings" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "currencyCode" TEXT NOT NULL DEFAULT 'SAR',
  "currencySymbol" TEXT NOT NULL DEFAULT 'SAR',
  "defaultTaxRateBps" INTEGER NOT NULL DEFAULT 1500,
  "barcodePrefix" TEXT NOT NULL DEFAULT '',
  "barcodeScanMode" TEXT NOT NULL DEFAULT 'keyboard',
  "expiryWarningDays" INTEGER NOT NULL DEFAULT 30,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "BranchProfile" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "code" TEXT NOT NULL,
  "address" TEXT,
  "phone" TEXT,
  "email" TEXT,
  "templateLayout" TEXT NOT NULL DEFAULT 'cafe',
  "returnPolicy" TEXT,
  "serviceChargePolicy" TEXT NOT NULL DEFAULT 'before_tax',
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "InvoiceSequence" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "prefix" TEXT NOT NULL DEFAULT 'INV',
  "nextNumber" INTEGER NOT NULL DEFAULT 1
) STRICT;

CREATE TABLE "ZatcaConfiguration" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "branchId" TEXT NOT NULL DEFAULT 'default',
  "environment" TEXT NOT NULL,
  "vatNumber" TEXT NOT NULL,
  "crNumber" TEXT,
  "buildingNumber" TEXT,
  "street" TEXT,
  "streetAr" TEXT,
  "district" TEXT,
  "districtAr" TEXT,
  "city" TEXT,
  "cityAr" TEXT,
  "postalCode" TEXT,
  "country" TEXT,
  "organizationName" TEXT,
  "branchName" TEXT,
  "invoiceTypes" TEXT NOT NULL,
  "isEnabled" INTEGER NOT NULL CHECK ("isEnabled" IN (0, 1)),
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "ZatcaDevice" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "branchId" TEXT NOT NULL DEFAULT 'default',
  "commonName" TEXT NOT NULL,
  "egsSerialNumber" TEXT NOT NULL,
  "environment" TEXT NOT NULL,
  "currentIcv" INTEGER NOT NULL DEFAULT 0,
  "lastPih" TEXT,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "ZatcaCertificate" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "deviceId" TEXT NOT NULL REFERENCES "ZatcaDevice" ("id"),
  "type" TEXT NOT NULL,
  "binarySecurityToken" TEXT NOT NULL,
  "requestId" TEXT,
  "expiresAt" TEXT,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "ZatcaCertificate_deviceId_idx" ON "ZatcaCertificate" ("deviceId");
