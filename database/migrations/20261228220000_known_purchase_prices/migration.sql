-- Whether a purchase price was entered, or the selling price before VAT stands in for it. Dishes have pictures and no
-- purchase price: with 0 as the default, their long rows aren't written again.
ALTER TABLE "Product" ADD COLUMN "hasPurchasePrice" INTEGER NOT NULL DEFAULT 0 CHECK ("hasPurchasePrice" IN (0, 1));
UPDATE "Product" SET "hasPurchasePrice" = 1
WHERE "purchasePriceCents" <> CASE
  WHEN "taxCategory" <> 'S' THEN "sellingPriceCents"
  ELSE ("sellingPriceCents" * 10000 + (10000 + iif("taxRateBps" > 0, "taxRateBps", 1500)) / 2)
    / (10000 + iif("taxRateBps" > 0, "taxRateBps", 1500))
END;
