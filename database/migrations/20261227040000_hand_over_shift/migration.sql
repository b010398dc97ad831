-- The cash of an online order belongs to whoever handed it over, however late its sale is recorded.
ALTER TABLE "RestaurantOrder" ADD COLUMN "cashShiftId" TEXT;
