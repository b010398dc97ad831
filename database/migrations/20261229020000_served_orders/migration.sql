-- An order that was served, came back for more and was cancelled then: what was served is still to be paid.
ALTER TABLE "RestaurantOrder" ADD COLUMN "servedAt" TEXT;
