import type { DatabaseSync } from 'node:sqlite'

/** Makes all that the big shop has done wait for its journal entry, as if it had kept books from its first day on. */
export function postFromTheBeginning(connection: DatabaseSync): void {
  connection.exec(`BEGIN IMMEDIATE;
    DELETE FROM "JournalLine";
    DELETE FROM "JournalEntry";
    UPDATE "AccountingSettings" SET "cutoverAt" = (SELECT min("createdAt") FROM "InventoryMovement");
    UPDATE "AppSetting" SET "value" = '0' WHERE "key" = 'accounting.movementCursor';
    DELETE FROM "PendingPosting";
    INSERT INTO "PendingPosting" ("id", "step", "sourceType", "documentDate")
      SELECT "id", 1, iif("kind" = 'return', 'sale_return', 'sale'), "completedAt" FROM "Sale"
        WHERE "status" = 'completed'
      UNION ALL SELECT "id", 3, 'customer_payment', "createdAt" FROM "CustomerPayment"
      UNION ALL SELECT "id", 6, 'shift_diff', "closedAt" FROM "Shift"
        WHERE "status" = 'closed' AND "differenceCents" <> 0;
    COMMIT`)
}
