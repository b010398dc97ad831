-- The screen confirmed an untouched product with its stock of the stocktake's start, and completing the stocktake would
-- have put back what was sold since. A confirmed line now holds no count of its own.
UPDATE "StocktakeLine" SET "countedQty" = NULL
WHERE "countedQty" = max("expectedQty", 0)
  AND "stocktakeId" IN (SELECT "id" FROM "StocktakeSession" WHERE "status" = 'open');
