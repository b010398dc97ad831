-- What Arabic paper calls a product and its options, as they were when sold. Earlier documents have none: they keep
-- the main names, so that a reprint says what the first paper said.
ALTER TABLE "SaleLineItem" ADD COLUMN "productNameAr" TEXT;
ALTER TABLE "SaleLineModifier" ADD COLUMN "nameSnapshotAr" TEXT;
