-- The completed documents that wait for their e-invoice, under their own ids. Triggers write them down in the
-- transaction that completes them, so what is due follows from the order of writing and not from the clock. Nothing that
-- was written before a certified device arrived in this database is due.
CREATE TABLE "PendingEInvoice" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  -- what was sold while a test device issued isn't due at the real gateway
  "environment" TEXT NOT NULL,
  "invoiceKind" TEXT NOT NULL
) STRICT;

CREATE VIEW "CertifiedDevice" AS
  SELECT "id", "environment", "certifiedAt" FROM (
    SELECT "seq", "id", "environment", (
      SELECT min("createdAt") FROM "ZatcaCertificate"
      WHERE "deviceId" = "ZatcaDevice"."id" AND "type" = 'production') AS "certifiedAt"
    FROM "ZatcaDevice" WHERE "isActive")
  WHERE "certifiedAt" IS NOT NULL ORDER BY "seq" DESC LIMIT 1;

CREATE TRIGGER "Sale_awaits_e_invoice" AFTER INSERT ON "Sale"
WHEN NEW."status" = 'completed'
BEGIN
  INSERT INTO "PendingEInvoice" ("id", "environment", "invoiceKind")
  SELECT NEW."id", "environment", ifnull(NEW."invoiceKind", 'simplified') FROM "CertifiedDevice";
END;
CREATE TRIGGER "Sale_completed_awaits_e_invoice" AFTER UPDATE OF "status" ON "Sale"
WHEN NEW."status" = 'completed' AND OLD."status" <> 'completed'
BEGIN
  INSERT INTO "PendingEInvoice" ("id", "environment", "invoiceKind")
  SELECT NEW."id", "environment", ifnull(NEW."invoiceKind", 'simplified') FROM "CertifiedDevice";
END;
CREATE TRIGGER "ZatcaInvoice_was_due" AFTER INSERT ON "ZatcaInvoice"
BEGIN
  DELETE FROM "PendingEInvoice" WHERE "id" = NEW."saleId";
END;

-- Of the time before this table, what was completed since the device's first certificate is due, and also what was
-- written after the first sale that surely came later: the clock may have been set back.
WITH "Start" AS (
  SELECT "environment", "certifiedAt", (
    SELECT "Sale"."seq" FROM "ZatcaInvoice" JOIN "Sale" ON "Sale"."id" = "saleId"
    WHERE "deviceId" = "CertifiedDevice"."id" AND "Sale"."createdAt" >= "certifiedAt"
    ORDER BY "icv" LIMIT 1) AS "firstSale"
  FROM "CertifiedDevice"
)
INSERT INTO "PendingEInvoice" ("id", "environment", "invoiceKind")
SELECT "Sale"."id", "environment", ifnull("invoiceKind", 'simplified') FROM "Start" JOIN "Sale"
  ON "completedAt" >= "certifiedAt" OR "Sale"."seq" > "firstSale"
WHERE "status" = 'completed' AND NOT EXISTS (SELECT 1 FROM "ZatcaInvoice" WHERE "saleId" = "Sale"."id")
ORDER BY "Sale"."seq";
