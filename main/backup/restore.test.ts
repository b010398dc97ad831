/*
 * Runs restores through a shop's requests against real database files in temporary folders.
 * Opening the same folder a second time plays the restart: the new shop finds what the restore
 * left on disk. The tests pin what must survive a restore, such as invoice numbers, ended sessions
 * and the safety copy. They also pin what must refuse it, and that the shop works on afterwards.
 */
import { cpSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { isNull, sql } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import '#main/testing/programming-errors.ts'
import { authSessions } from '#main/access/tables.ts'
import { openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { invoiceSequences, purchaseInvoiceSequences } from '#main/settings/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { damageTables, openBackedUpShop } from './test-backed-up-shop.ts'

/**
 * Small letters and spaces are deliberate: the service trims the phrase and raises it to capitals,
 * so this counts as RESTORE.
 */
const confirmationPhrase = ' restore '

/**
 * Without a folder, each call gets a fresh one and thus an unrelated shop. With the folder of an
 * earlier call it opens the same files again.
 */
async function open(folder = temporaryFolder()) {
  const shop = await openBackedUpShop(folder)
  onTestFinished(() => shop.close())
  return shop
}

// One sale stands in the backup and two follow it. The restored shop must show one sale, yet
// number its next one after the third.
test('a restore brings the shop back as it was, but never gives a number twice', async () => {
  const folder = temporaryFolder()
  const shop = await open(folder)
  const tea = await createProduct(shop, { sellingPrice: 5, initialStock: 1000 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }])
  // Placed before the backup, so that the restored shop has an open order to mark.
  await shop.request('restaurant-orders:create', {})
  const { id: backupId, fileName } = await shop.request('backup:create')
  await sell(shop, [{ productId: tea }])
  const last = await sell(shop, [{ productId: tea }])
  const before = await shop.request('backup:list')

  expect(await shop.request('backup:restore', { backupId, confirmationPhrase })).toEqual({
    ok: true,
    backupId,
    requiresRestart: true,
  })
  // between the answer and the restart, nothing reaches the new file
  const restored = readFileSync(shop.file)
  // The restore has disconnected this database, so sales, copies and bulk readers must all fail,
  // and the file must keep the same bytes.
  await expect(sell(shop, [{ productId: tea }])).rejects.toMatchObject({ code: 'DATABASE_UNAVAILABLE' })
  await expect(shop.db.copyTo(join(folder, 'late.db'))).rejects.toThrow('closed')
  expect(() => shop.db.openBulkReader()).toThrow('closed')
  expect(readFileSync(shop.file)).toEqual(restored)
  await shop.relaunched

  const next = await open(folder)
  expect(next.db.select().from(sales).all()).toHaveLength(1)
  // it may have been made since
  expect(await next.request('restaurant-orders:list-open')).toMatchObject([{ placedBefore: 'restore' }])
  const { invoiceNumber } = await sell(next, [{ productId: tea }])
  expect(numberOf(invoiceNumber)).toBe(numberOf(last.invoiceNumber) + 1)
  // The list is as it was before the restore: the safety copy lies in the folder without an entry.
  expect(await next.request('backup:list')).toEqual(before)

  const listed = new Set(before.items.map(item => item.fileName))
  // What the list doesn't name must be exactly one file, the safety copy.
  const [safetyBackupFile = '', ...others] = readdirSync(next.backups).filter(
    name => name.endsWith('.db') && !listed.has(name),
  )
  expect(others).toEqual([])
  const old = openDatabase(join(next.backups, safetyBackupFile))
  // The safety copy is the old shop, with all three sales. Its audit entry is there because the
  // restore writes it before the files change places.
  expect(old.select().from(sales).all()).toHaveLength(3)
  expect(auditTrail(old, sql`"action" = 'backup.restore'`)).toEqual([
    ['backup.restore', 'DatabaseBackup', backupId, { fileName, safetyBackupFile }],
  ])
  old.close()
})

// Ended sessions are carried into the restored shop. The late backup holds the present session,
// which stays open. The early one holds only sessions that have ended since, and the present one
// is missing from it, so none is open afterwards.
test('a session that has ended since the backup stays ended, and the present one goes on', async () => {
  const folder = temporaryFolder()
  const shop = await open(folder)
  const openSessions = ({ db }: typeof shop) =>
    db.select({ id: authSessions.id }).from(authSessions).where(isNull(authSessions.revokedAt)).all()
  await shop.signIn('owner')
  const { id: early } = await shop.request('backup:create')
  await shop.signIn('owner')
  const present = openSessions(shop)
  const { id: late } = await shop.request('backup:create')
  await shop.request('backup:restore', { backupId: late, confirmationPhrase })
  const next = await open(folder)
  expect(openSessions(next)).toEqual(present)
  await next.signIn('owner')
  await next.request('backup:restore', { backupId: early, confirmationPhrase })
  expect(openSessions(await open(folder))).toEqual([])
})

// Only the backups folder moves to the new computer, so the shop there has no knowledge of numbers
// given after the backup. The refusal names INV-000001, the last one the backup knows; typing
// INV-000530 makes the next number 531.
test('on a new computer, a restore asks for the last printed number and goes on above it', async () => {
  const old = await open()
  await startShift(old)
  await sell(old, [{ productId: await createProduct(old) }])
  await old.request('backup:create')
  const folder = temporaryFolder()
  cpSync(old.backups, join(folder, 'backups'), { recursive: true })
  const shop = await open(folder)
  const [{ id: backupId } = { id: '' }] = (await shop.request('backup:list')).items
  // Leaving the number undefined is what makes the service ask for it.
  const restore = (lastInvoiceNumber?: string) =>
    shop.request('backup:restore', { backupId, confirmationPhrase, lastInvoiceNumber })
  await expect(restore()).rejects.toMatchObject({
    field: 'lastInvoiceNumber',
    message: expect.stringContaining('INV-000001'),
  })
  // The question comes before anything is copied or closed, so the shop must still accept writes.
  await createProduct(shop)

  await restore('INV-000530')
  const next = await open(folder)
  expect(next.db.select({ next: invoiceSequences.nextNumber }).from(invoiceSequences).all()).toEqual([
    { next: 531 },
  ])
  // Nobody is asked for the last purchase number, so that counter is expected to have leapt far
  // ahead by itself.
  expect(next.db.select().from(purchaseInvoiceSequences).get()?.nextNumber).toBeGreaterThan(1000)
  // from now on the shop knows its numbers itself
  await next.request('backup:restore', { backupId, confirmationPhrase })
})

// With its counter unreadable the open shop can't vouch for its numbers, so the restore asks for
// one, and 7 leads to 8. The damaged audit log must not stop it either: that entry is skipped.
test('a shop that opens in spite of its damage can still go back to a backup', async () => {
  const folder = temporaryFolder()
  const shop = await open(folder)
  const { id: backupId } = await shop.request('backup:create')
  await damageTables(shop, 'InvoiceSequence', 'AuditLog')

  const next = await open(folder)
  const restore = { backupId, confirmationPhrase }
  await expect(next.request('backup:restore', restore)).rejects.toMatchObject({ field: 'lastInvoiceNumber' })
  await next.request('backup:restore', { ...restore, lastInvoiceNumber: '7' })
  expect((await open(folder)).db.select().from(invoiceSequences).get()?.nextNumber).toBe(8)
})

// A number is typed so that the refusal can't be the question for one.
test('a backup that was made of damaged data is called that, and the shop trades on', async () => {
  const folder = temporaryFolder()
  await damageTables(await open(folder), 'InvoiceSequence')
  const shop = await open(folder)
  const { id: backupId } = await shop.request('backup:create')
  await expect(
    shop.request('backup:restore', { backupId, confirmationPhrase, lastInvoiceNumber: '7' }),
  ).rejects.toThrow(backupMessages.backupDamaged.en)
  await createProduct(shop)
})

/**
 * Drops everything but the digits: INV-000530 gives 530. Null gives NaN.
 */
const numberOf = (invoiceNumber: string | null): number => Number(invoiceNumber?.replace(/\D/g, ''))

test.each([
  [
    'changed',
    (file: string) => {
      const bytes = readFileSync(file)
      // Flips a single bit well behind the header. The file keeps its length and still looks like
      // SQLite, so the checksum has to find the change.
      bytes[5000] = (bytes[5000] ?? 0) ^ 1
      writeFileSync(file, bytes)
    },
    'Backup checksum does not match the recorded manifest.',
  ],
  ['empty', (file: string) => truncateSync(file), 'Backup file is not a valid SQLite database.'],
  ['gone', (file: string) => rmSync(file), 'Backup file is missing from local storage.'],
])('a backup whose file is %s is refused, and the shop trades on', async (_fault, damage, message) => {
  const shop = await open()
  const { id: backupId, fileName } = await shop.request('backup:create')
  // The mirror may hold a sound copy. Without it the damaged file is the only one.
  rmSync(shop.mirror, { recursive: true })
  damage(join(shop.backups, fileName))
  // Validating answers with the finding, while restoring throws the same message.
  expect(await shop.request('backup:validate', backupId)).toMatchObject({ valid: false, message })
  await expect(shop.request('backup:restore', { backupId, confirmationPhrase })).rejects.toThrow(message)
  await createProduct(shop)
})

test("another program's database is refused, even when a list that was built anew names it", async () => {
  const shop = await open()
  const foreign = join(shop.backups, 'backup-20270301-090000-beef.db')
  using other = new DatabaseSync(foreign)
  other.exec('CREATE TABLE "Song" ("title")')
  // Broken JSON forces the list to be built anew from the folder, where the foreign file bears a
  // backup's name.
  writeFileSync(join(shop.backups, 'index.json'), '{')
  const backupId = 'backup-20270301-090000-beef'
  // As a database the file is sound, so validation passes. The refusal has to come from reading it
  // as a shop.
  expect(await shop.request('backup:validate', backupId)).toMatchObject({ valid: true })
  await expect(shop.request('backup:restore', { backupId, confirmationPhrase })).rejects.toThrow(
    'This file is a database, but not one of this application.',
  )
  await createProduct(shop)
  // No half-made copy may stay beside the database.
  expect(readdirSync(join(shop.file, '..')).filter(name => name.includes('restoring'))).toEqual([])
})

test('while another program has the database open, a restore leaves it as it is and says so', async () => {
  const folder = temporaryFolder()
  const shop = await open(folder)
  const { id: backupId } = await shop.request('backup:create')
  const id = await createProduct(shop)
  using other = new DatabaseSync(shop.file)
  // SQLite connects to the log only with the first read. From then on the shop's own close isn't
  // the last one, the log file stays, and the restore gives up before moving anything.
  other.exec('SELECT 1 FROM sqlite_schema')
  await expect(shop.request('backup:restore', { backupId, confirmationPhrase })).rejects.toMatchObject({
    code: 'DATABASE_UNAVAILABLE',
    message: expect.stringContaining('The previous database was put back.'),
  })
  other.close()
  expect(readdirSync(folder).filter(name => name.includes('restoring'))).toEqual([])
  const next = await open(folder)
  // The product is younger than the backup, so finding it proves that the old database is still in
  // place.
  expect(await next.request('products:get', id)).toMatchObject({ id })
})

// An id is looked up in the list, so a path is simply not found. The phrase is checked first,
// which is why the last case needs no real backup.
test.each([
  ['backup-20200101-000000-0000', 'RESTORE', 'The requested backup was not found.'],
  ['../../shop', 'RESTORE', 'The requested backup was not found.'],
  ['any', 'yes', 'Type RESTORE to confirm database restore.'],
])('restoring %s with "%s" is refused', async (backupId, phrase, message) => {
  const shop = await open()
  await expect(shop.request('backup:restore', { backupId, confirmationPhrase: phrase })).rejects.toThrow(
    message,
  )
})
