-- The kitchen's list asks for these every few seconds. Orders that were cancelled never get a sale, so the index of
-- "saleId" alone would lead through all of them.
CREATE INDEX "OnlineOrderInbox_unbilled_idx" ON "OnlineOrderInbox" ("kitchenOrderId")
  WHERE "saleId" IS NULL AND "remoteStatus" <> 'cancelled' AND "paymentStatus" <> 'paid';
