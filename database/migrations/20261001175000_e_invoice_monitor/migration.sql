-- The monitor counts and pages in indexes alone: every e-invoice row that is touched is a page read from the disk.
DROP INDEX "ZatcaInvoice_issuedAt_idx";
CREATE INDEX "ZatcaInvoice_issuedAt_idx" ON "ZatcaInvoice" ("issuedAt", "icv");
DROP INDEX "ZatcaInvoice_status_issuedAt_idx";
CREATE INDEX "ZatcaInvoice_status_issuedAt_idx" ON "ZatcaInvoice" ("status", "issuedAt", "icv");

-- One mistake in the seller's address gives every invoice a warning, so they can't be looked for in the answers.
ALTER TABLE "ZatcaInvoice" ADD COLUMN "hasWarnings" INTEGER NOT NULL DEFAULT 0;
CREATE INDEX "ZatcaInvoice_warnings_idx" ON "ZatcaInvoice" ("issuedAt", "icv")
  WHERE "status" = 'accepted' AND "hasWarnings" = 1;
CREATE TRIGGER "ZatcaSubmission_warnings_insert" AFTER INSERT ON "ZatcaSubmission"
WHEN NEW."outcome" = 'accepted' AND instr(NEW."responseBody", '"warnings":[{') > 0
BEGIN
  UPDATE "ZatcaInvoice" SET "hasWarnings" = 1 WHERE "id" = NEW."zatcaInvoiceId";
END;

-- The archive lists the answers of all its invoices in this order.
CREATE INDEX "ZatcaSubmission_submittedAt_idx" ON "ZatcaSubmission" ("submittedAt", "attemptNumber");
