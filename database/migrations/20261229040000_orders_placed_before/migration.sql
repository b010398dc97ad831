-- Why nobody here can tell whether an order was made: it was placed before a restore, or before the till was connected.
ALTER TABLE "RestaurantOrder" ADD COLUMN "placedBefore" TEXT;
