/*
 * Checks a data migration end to end: it builds a database from the earlier migrations only, fills
 * it with sales, applies the full set and reads which sales were queued in PendingEInvoice. The
 * rows have to be written between the two migration runs, or there would be no old data to
 * convert.
 */
import { cpSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { applyBundledMigrations } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'

test('an update finds the sales of an older version that still need their e-invoice', () => {
  const [folder, file] = [temporaryFolder(), join(temporaryFolder(), 'shop.db')]
  // Names are compared as strings, so a folder that begins with exactly this number is held back
  // too.
  for (const name of readdirSync(MIGRATIONS).filter(name => name < '20261228030000'))
    cpSync(join(MIGRATIONS, name), join(folder, name), { recursive: true })
  applyBundledMigrations(file, folder)
  using db = new DatabaseSync(file)
  // The earlier certificate is the one that counts: 'ticket' was completed in 2027-04, before
  // 'c2', and is still expected.
  db.exec(`
    INSERT INTO "User" ("id", "username", "displayName", "passwordHash", "createdAt", "updatedAt")
    VALUES ('u', 'u', 'U', '', '', '');
    INSERT INTO "ZatcaDevice" ("id", "commonName", "egsSerialNumber", "environment", "createdAt", "updatedAt")
    VALUES ('d', '', '', 'production', '', '');
    INSERT INTO "ZatcaCertificate" ("id", "deviceId", "type", "binarySecurityToken", "createdAt")
    VALUES ('c1', 'd', 'production', '', '2027-03'), ('c2', 'd', 'production', '', '2027-05')`)
  const sell = db.prepare(`
    INSERT INTO "Sale" ("id", "status", "saleType", "cashierUserId", "subtotalCents", "discountCents", "taxCents",
      "totalCents", "createdAt", "updatedAt", "completedAt")
    VALUES (?, ?, 'cash', 'u', 0, 0, 0, 0, ?, '', ?)`)
  // The columns are id, status, creation and completion. 'ticket' was opened before the first
  // certificate but completed after it, so it is due, while 'before' is not.
  const sales = [
    ['before', 'completed', '2027-02', '2027-02'],
    ['ticket', 'completed', '2027-02', '2027-04'],
    ['signed', 'completed', '2027-03', '2027-03'],
    ['missed', 'completed', '2027-04', '2027-04'],
    ['clock back', 'completed', '2001', '2001'],
    ['suspended', 'suspended', '2027-04', null],
  ] as const
  // The order of writing matters: 'clock back' is written after 'missed' and is expected last,
  // despite its date in 2001.
  for (const sale of sales) sell.run(...sale)
  db.exec(`
    INSERT INTO "ZatcaInvoice" ("id", "saleId", "deviceId", "uuid", "icv", "pih", "invoiceType", "invoiceSubtype", "status",
      "issuedAt", "createdAt", "xmlHash", "qrBase64", "totalSnapshotJson", "sellerSnapshotJson", "lineSnapshotJson",
      "xmlBase64")
    VALUES ('i', 'signed', 'd', '', 1, '', '', '', 'accepted', '', '', '', '', '', '', '', '')`)

  applyBundledMigrations(file, MIGRATIONS)
  const due = db.prepare('SELECT "id" FROM "PendingEInvoice" ORDER BY "seq"').all()
  expect(due.map(({ id }) => id)).toEqual(['ticket', 'missed', 'clock back'])
})
