-- The active products that got no line, because the stocktake was full.
ALTER TABLE "StocktakeSession" ADD COLUMN "leftOutCount" INTEGER NOT NULL DEFAULT 0;
