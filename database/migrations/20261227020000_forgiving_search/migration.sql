-- What a search compares of each product, under the product's own "seq". In a table of its own: filling a new column of
-- "Product" would write every picture anew.
CREATE TABLE "ProductSearch" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE REFERENCES "Product" ("id"),
  "text" TEXT NOT NULL,
  "names" TEXT NOT NULL,
  "barcodes" TEXT NOT NULL
) STRICT;
INSERT INTO "ProductSearch"
SELECT "seq", "id", search_text("sku", "name", arabic_name("nameAr", "description")),
  search_names("sku", "name", arabic_name("nameAr", "description")),
  ifnull((SELECT lower(group_concat("barcode", char(10))) FROM "ProductBarcode" WHERE "productId" = "Product"."id"), '')
FROM "Product";

-- The index of its words. Whatever isn't blank belongs to a word, so that "50%" and "T-1" are found.
CREATE VIRTUAL TABLE "ProductWord" USING fts5(
  "text", "names", "barcodes", content = 'ProductSearch', content_rowid = 'seq', detail = column, prefix = '1 2',
  tokenize = "unicode61 remove_diacritics 0 categories 'L* M* N* P* S* Co Cn'"
);
INSERT INTO "ProductWord" ("ProductWord") VALUES ('rebuild');
CREATE TRIGGER "ProductSearch_inserted" AFTER INSERT ON "ProductSearch" BEGIN
  INSERT INTO "ProductWord" ("rowid", "text", "names", "barcodes")
  VALUES ("new"."seq", "new"."text", "new"."names", "new"."barcodes");
END;
CREATE TRIGGER "ProductSearch_updated" AFTER UPDATE ON "ProductSearch" BEGIN
  INSERT INTO "ProductWord" ("ProductWord", "rowid", "text", "names", "barcodes")
  VALUES ('delete', "old"."seq", "old"."text", "old"."names", "old"."barcodes");
  INSERT INTO "ProductWord" ("rowid", "text", "names", "barcodes")
  VALUES ("new"."seq", "new"."text", "new"."names", "new"."barcodes");
END;

-- It replaces these.
DROP INDEX "Product_nameAr_idx";
DROP INDEX "Product_plainName_idx";
DROP INDEX "Product_plainNameAr_idx";
ALTER TABLE "Product" DROP COLUMN "plainName";
ALTER TABLE "Product" DROP COLUMN "plainNameAr";
