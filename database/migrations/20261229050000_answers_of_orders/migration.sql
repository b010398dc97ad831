-- How a person has said that the money of this order counts.
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "countsAs" TEXT;

-- "Cash" was said of one order, and had been taken for all of its method.
DELETE FROM "OnlinePaymentMethod" WHERE "countsAs" = 'cash';
