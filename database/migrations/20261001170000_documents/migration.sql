CREATE TABLE "PrintSettings" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "thermalPrinterName" TEXT,
  "a4PrinterName" TEXT,
  "defaultFormat" TEXT NOT NULL DEFAULT 'thermal',
  "thermalPaperWidthMm" INTEGER NOT NULL DEFAULT 80,
  "autoPrintOnComplete" INTEGER NOT NULL DEFAULT 0 CHECK ("autoPrintOnComplete" IN (0, 1)),
  "copies" INTEGER NOT NULL DEFAULT 1
) STRICT;

-- Built anew, to get its two times and to put the logo last: a column behind it is reached only through it.
CREATE TABLE "NewCompanyProfile" (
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
  "buildingNumber" TEXT,
  "street" TEXT,
  "district" TEXT,
  "city" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL,
  "logoMimeType" TEXT,
  "logoData" TEXT
) STRICT;
INSERT INTO "NewCompanyProfile"
SELECT "seq", "id", "name", "legalName", "address", "phone", "email", "taxId", "vatNumber", "crNumber",
  "postalCode", "footerText", "buildingNumber", "street", "district", "city",
  strftime('%Y-%m-%dT%H:%M:%fZ'), strftime('%Y-%m-%dT%H:%M:%fZ'), "logoMimeType", "logoData"
FROM "CompanyProfile";
DROP TABLE "CompanyProfile";
ALTER TABLE "NewCompanyProfile" RENAME TO "CompanyProfile";
