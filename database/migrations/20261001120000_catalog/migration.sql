CREATE TABLE "Unit" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL UNIQUE,
  "symbol" TEXT NOT NULL UNIQUE,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "Brand" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL UNIQUE,
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "Category" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "code" TEXT,
  "parentId" TEXT REFERENCES "Category" ("id"),
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "Category_name_idx" ON "Category" ("name");
CREATE INDEX "Category_parentId_idx" ON "Category" ("parentId");

-- the image columns come last, so that reading the other columns skips their overflow pages
CREATE TABLE "Product" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "sku" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "nameAr" TEXT,
  "supplierName" TEXT,
  "description" TEXT,
  "categoryId" TEXT REFERENCES "Category" ("id"),
  "brandId" TEXT REFERENCES "Brand" ("id"),
  "unitId" TEXT NOT NULL REFERENCES "Unit" ("id"),
  "purchasePriceCents" INTEGER NOT NULL,
  "sellingPriceCents" INTEGER NOT NULL,
  "taxRateBps" INTEGER NOT NULL,
  "minStock" INTEGER NOT NULL DEFAULT 0,
  "maxStock" INTEGER,
  "trackExpiry" INTEGER NOT NULL DEFAULT 0 CHECK ("trackExpiry" IN (0, 1)),
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "taxCategory" TEXT NOT NULL DEFAULT 'S',
  "taxExemptionCode" TEXT,
  "itemKind" TEXT NOT NULL DEFAULT 'sale',
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL,
  "imageMimeType" TEXT,
  "imageData" TEXT
) STRICT;
-- covering indexes: with the filter columns, searches, counts and deep pages don't read the table
CREATE INDEX "Product_name_idx" ON "Product" ("name" COLLATE NOCASE, "isActive", "itemKind");
CREATE INDEX "Product_nameAr_idx" ON "Product" ("nameAr" COLLATE NOCASE, "isActive", "itemKind");
CREATE INDEX "Product_sku_idx" ON "Product" ("sku" COLLATE NOCASE, "isActive", "itemKind");
CREATE INDEX "Product_categoryId_idx" ON "Product" ("categoryId");
CREATE INDEX "Product_brandId_idx" ON "Product" ("brandId");
CREATE INDEX "Product_unitId_idx" ON "Product" ("unitId");

CREATE TABLE "ProductBarcode" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "barcode" TEXT NOT NULL UNIQUE,
  "isPrimary" INTEGER NOT NULL DEFAULT 0 CHECK ("isPrimary" IN (0, 1))
) STRICT;
CREATE INDEX "ProductBarcode_productId_idx" ON "ProductBarcode" ("productId");

CREATE TABLE "ProductPriceLevel" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "key" TEXT NOT NULL,
  "label" TEXT NOT NULL,
  "priceCents" INTEGER NOT NULL,
  UNIQUE ("productId", "key")
) STRICT;

CREATE TABLE "ModifierGroup" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "nameAr" TEXT,
  "selectionType" TEXT NOT NULL,
  "required" INTEGER NOT NULL CHECK ("required" IN (0, 1)),
  "maxSelect" INTEGER,
  "sortOrder" INTEGER NOT NULL,
  "isActive" INTEGER NOT NULL CHECK ("isActive" IN (0, 1))
) STRICT;

CREATE TABLE "ModifierOption" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "groupId" TEXT NOT NULL REFERENCES "ModifierGroup" ("id"),
  "name" TEXT NOT NULL,
  "nameAr" TEXT,
  "priceCents" INTEGER NOT NULL,
  "sortOrder" INTEGER NOT NULL,
  "isActive" INTEGER NOT NULL CHECK ("isActive" IN (0, 1))
) STRICT;
CREATE INDEX "ModifierOption_groupId_idx" ON "ModifierOption" ("groupId");

CREATE TABLE "ProductModifierGroup" (
  "seq" INTEGER PRIMARY KEY,
  "productId" TEXT NOT NULL REFERENCES "Product" ("id"),
  "groupId" TEXT NOT NULL REFERENCES "ModifierGroup" ("id"),
  "sortOrder" INTEGER NOT NULL,
  UNIQUE ("productId", "groupId")
) STRICT;
