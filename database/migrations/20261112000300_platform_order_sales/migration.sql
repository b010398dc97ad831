-- The platform names what was ordered, not always by our id. Names are compared without Arabic vowel marks (1611 to 1618)
-- and stretching (1600), with single blanks. SQLite's own functions alone, so that any connection can write a product.
ALTER TABLE "Product" ADD COLUMN "plainName" TEXT COLLATE NOCASE GENERATED ALWAYS AS (
  trim(replace(replace(replace(
    replace(replace(replace(replace(replace(replace(replace(replace(replace(
      replace(replace(replace(replace("name", char(9), ' '), char(10), ' '), char(13), ' '), char(160), ' '),
      char(1600), ''), char(1611), ''), char(1612), ''), char(1613), ''), char(1614), ''), char(1615), ''),
      char(1616), ''), char(1617), ''), char(1618), ''),
    ' ', ' ' || char(31)), char(31) || ' ', ''), char(31), ''))
) VIRTUAL;
ALTER TABLE "Product" ADD COLUMN "plainNameAr" TEXT COLLATE NOCASE GENERATED ALWAYS AS (
  trim(replace(replace(replace(
    replace(replace(replace(replace(replace(replace(replace(replace(replace(
      replace(replace(replace(replace("nameAr", char(9), ' '), char(10), ' '), char(13), ' '), char(160), ' '),
      char(1600), ''), char(1611), ''), char(1612), ''), char(1613), ''), char(1614), ''), char(1615), ''),
      char(1616), ''), char(1617), ''), char(1618), ''),
    ' ', ' ' || char(31)), char(31) || ' ', ''), char(31), ''))
) VIRTUAL;
CREATE INDEX "Product_plainName_idx" ON "Product" ("plainName");
CREATE INDEX "Product_plainNameAr_idx" ON "Product" ("plainNameAr");

-- Sales of online orders that were recorded without the order's id, which only their notes hold.
CREATE INDEX "Sale_noted_online_order_idx" ON "Sale" ("seq")
  WHERE "platformOrderId" IS NULL AND instr("notes", 'online-order:') > 0;
