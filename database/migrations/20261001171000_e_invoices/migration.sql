-- The large columns come last: SQLite reaches a column only through the pages of all that stand before it.
CREATE TABLE "ZatcaInvoice" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "saleId" TEXT NOT NULL UNIQUE REFERENCES "Sale" ("id"),
  "deviceId" TEXT NOT NULL REFERENCES "ZatcaDevice" ("id"),
  "uuid" TEXT NOT NULL,
  "icv" INTEGER NOT NULL,
  "pih" TEXT NOT NULL,
  "invoiceType" TEXT NOT NULL,
  "invoiceSubtype" TEXT NOT NULL,
  "status" TEXT NOT NULL,
  "issuedAt" TEXT NOT NULL,
  "createdAt" TEXT NOT NULL,
  "xmlHash" TEXT NOT NULL,
  "qrBase64" TEXT NOT NULL,
  "totalSnapshotJson" TEXT NOT NULL,
  "sellerSnapshotJson" TEXT NOT NULL,
  "buyerSnapshotJson" TEXT,
  "lineSnapshotJson" TEXT NOT NULL,
  "xmlBase64" TEXT NOT NULL,
  "clearedXmlBase64" TEXT
) STRICT;
CREATE INDEX "ZatcaInvoice_deviceId_icv_idx" ON "ZatcaInvoice" ("deviceId", "icv");
CREATE INDEX "ZatcaInvoice_status_issuedAt_idx" ON "ZatcaInvoice" ("status", "issuedAt");
CREATE INDEX "ZatcaInvoice_issuedAt_idx" ON "ZatcaInvoice" ("issuedAt");
-- A query uses a partial index only when it repeats the condition with these literals, not with bound values.
CREATE INDEX "ZatcaInvoice_waiting_idx" ON "ZatcaInvoice" ("icv") WHERE "status" = 'submitted';
CREATE INDEX "ZatcaInvoice_signed_idx" ON "ZatcaInvoice" ("seq") WHERE "qrBase64" NOT IN ('', 'pending', 'unsigned');

CREATE TABLE "ZatcaSubmission" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "zatcaInvoiceId" TEXT NOT NULL REFERENCES "ZatcaInvoice" ("id"),
  "attemptNumber" INTEGER NOT NULL,
  "responseStatus" TEXT,
  "outcome" TEXT NOT NULL,
  "submittedAt" TEXT NOT NULL,
  "responseBody" TEXT NOT NULL
) STRICT;
CREATE INDEX "ZatcaSubmission_zatcaInvoiceId_submittedAt_idx"
  ON "ZatcaSubmission" ("zatcaInvoiceId", "submittedAt", "attemptNumber");

CREATE TABLE "ZatcaAuditLog" (
  "id" INTEGER PRIMARY KEY,
  "entity" TEXT NOT NULL,
  "entityId" TEXT NOT NULL,
  "saleId" TEXT,
  "action" TEXT NOT NULL,
  "at" TEXT NOT NULL,
  "detail" TEXT NOT NULL
) STRICT;

CREATE TABLE "ZatcaQueue" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "invoiceId" TEXT NOT NULL REFERENCES "ZatcaInvoice" ("id"),
  "retryCount" INTEGER NOT NULL DEFAULT 0,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "ZatcaQueue_invoiceId_idx" ON "ZatcaQueue" ("invoiceId");
