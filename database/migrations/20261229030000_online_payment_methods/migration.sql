-- How the money of a payment method counts that the platform names: a person has said so.
CREATE TABLE "OnlinePaymentMethod" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "method" TEXT NOT NULL UNIQUE,
  "countsAs" TEXT NOT NULL
) STRICT;

-- The orders page lists those that wait for that answer.
CREATE INDEX "OnlineOrderInbox_asked_idx" ON "OnlineOrderInbox" ("seq", "kitchenOrderId")
  WHERE "state" = 'REVIEW' AND "error" = 'PAYMENT_METHOD_REQUIRES_REVIEW' AND "paymentStatus" = 'paid'
    AND "remoteStatus" <> 'cancelled' AND "paidElsewhereAt" IS NULL;
