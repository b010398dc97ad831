-- When the cook took note that an order was cancelled while it was being made.
ALTER TABLE "RestaurantOrder" ADD COLUMN "dismissedAt" TEXT;
CREATE INDEX "RestaurantOrder_stopped_idx" ON "RestaurantOrder" ("completedAt")
  WHERE "status" = 'cancelled' AND "firedAt" IS NOT NULL AND "dismissedAt" IS NULL;
