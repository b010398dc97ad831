-- Staff were paid for the order in another way, such as by entering it at the register by hand.
ALTER TABLE "OnlineOrderInbox" ADD COLUMN "paidElsewhereAt" TEXT;

-- The lists take the newest, and the status counts them: neither needs the rows themselves.
DROP INDEX "OnlineOrderInbox_unbilled_idx";
CREATE INDEX "OnlineOrderInbox_unbilled_idx" ON "OnlineOrderInbox" ("seq", "namespace", "kitchenOrderId")
  WHERE "saleId" IS NULL AND "remoteStatus" <> 'cancelled' AND "paymentStatus" <> 'paid'
    AND "paidElsewhereAt" IS NULL;
