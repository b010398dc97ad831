import { DatabaseSync } from 'node:sqlite'

/**
 * Makes the shop one that has been onboarded all year. Signing 200,000 invoices would take a quarter of an hour,
 * so each old sale gets a copy of the first real e-invoice and of its answer; the last `missed` ones get none.
 */
export function addPastEInvoices(file: string, missed: number): void {
  using connection = new DatabaseSync(file)
  // nothing waits for the disk until the end: a run that breaks off is thrown away
  connection.exec(`
    PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF; PRAGMA cache_size = -500000;
    CREATE TEMP TABLE "Real" AS SELECT * FROM "ZatcaInvoice" ORDER BY "seq" LIMIT 1;
    CREATE TEMP TABLE "Past" AS
      SELECT "seq", "id" AS "saleId", "completedAt", lower(hex(randomblob(16))) AS "id" FROM "Sale"
      WHERE "status" = 'completed' AND "completedAt" < (SELECT "issuedAt" FROM "Real")
      ORDER BY "completedAt" DESC LIMIT -1 OFFSET ${missed};

    INSERT INTO "ZatcaInvoice" (
      "id", "saleId", "uuid", "icv", "issuedAt", "createdAt", "hasWarnings",
      "deviceId", "pih", "invoiceType", "invoiceSubtype", "status", "xmlHash", "qrBase64",
      "totalSnapshotJson", "sellerSnapshotJson", "lineSnapshotJson", "xmlBase64")
    SELECT "Past"."id", "Past"."saleId", "Past"."id", "Past"."seq", "completedAt", "completedAt", "hasWarnings",
      "deviceId", "pih", "invoiceType", "invoiceSubtype", "status", "xmlHash", "qrBase64",
      "totalSnapshotJson", "sellerSnapshotJson", "lineSnapshotJson", "xmlBase64"
    FROM "Real", "Past" ORDER BY "completedAt";

    INSERT INTO "ZatcaSubmission" (
      "id", "zatcaInvoiceId", "submittedAt", "attemptNumber", "responseStatus", "outcome", "responseBody")
    SELECT "Past"."id", "Past"."id", "completedAt", 1, "responseStatus", "outcome", "responseBody"
    FROM (SELECT * FROM "ZatcaSubmission" WHERE "zatcaInvoiceId" = (SELECT "id" FROM "Real")), "Past"
    ORDER BY "completedAt";

    INSERT INTO "PendingEInvoice" ("id", "environment", "invoiceKind")
    SELECT "id", 'production', ifnull("invoiceKind", 'simplified') FROM "Sale"
    WHERE "status" = 'completed' AND "id" NOT IN (SELECT "saleId" FROM "ZatcaInvoice") ORDER BY "seq";
    PRAGMA journal_mode = WAL`)
}

/** The day on which the shop had issued so many. */
export function saudiDayOfEInvoice(file: string, count: number): string {
  using connection = new DatabaseSync(file)
  const query = `SELECT date("issuedAt", '+3 hours') AS "day" FROM "ZatcaInvoice" ORDER BY "issuedAt" LIMIT 1 OFFSET ?`
  return String(connection.prepare(query).get(count - 1)?.day)
}
