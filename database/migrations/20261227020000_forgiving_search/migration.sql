-- What a search compares of each product, under the product's own "seq": its names, its SKU and, each behind char(11),
-- its barcodes. In a table of its own: filling a new column of "Product" would write every picture anew.
CREATE TABLE "ProductSearch" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE REFERENCES "Product" ("id"),
  "text" TEXT NOT NULL
) STRICT;
INSERT INTO "ProductSearch" SELECT "seq", "id", search_text("sku", "name", "nameAr") || char(11) || ifnull(
  (SELECT lower(group_concat("barcode", char(11))) FROM "ProductBarcode" WHERE "productId" = "Product"."id"), '')
FROM "Product";

-- It replaces these.
DROP INDEX "Product_nameAr_idx";
DROP INDEX "Product_plainName_idx";
DROP INDEX "Product_plainNameAr_idx";
ALTER TABLE "Product" DROP COLUMN "plainName";
ALTER TABLE "Product" DROP COLUMN "plainNameAr";
