/*
 * Tests backups through the requests of an opened shop, with real files in temporary folders. They
 * cover copying during sales, the schedule and the number kept, the mirror, and damage to the
 * database, the list and the settings. Each shop that is opened through open is closed when its
 * test ends, while inspect opens a copy as a database of its own, apart from the shop.
 */
import { readdirSync, readFileSync, rmSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { count, sql } from 'drizzle-orm'
import { expect, onTestFinished, test } from 'vitest'
import '#main/testing/programming-errors.ts'
import { getDiagnostics, openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { testOnLinux } from '#main/testing/test-on-linux.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { damageTables, openBackedUpShop } from './test-backed-up-shop.ts'

const HOUR_MS = 3_600_000

async function open(folder = temporaryFolder()) {
  const shop = await openBackedUpShop(folder)
  onTestFinished(() => shop.close())
  return shop
}

/** Opens a copy by itself, and says whether SQLite finds it whole and how many sales it holds. */
function inspect(file: string) {
  const db = openDatabase(file)
  try {
    // SQLite answers with the single row "ok" when it finds nothing wrong.
    const check = db.get<{ integrity_check: string }>(sql`PRAGMA integrity_check`)?.integrity_check
    return { check, sales: db.select({ count: count() }).from(sales).get()?.count ?? 0 }
  } finally {
    db.close()
  }
}

test('a backup that is made while sales go on is whole, and so is the copy in the mirror', async () => {
  const shop = await open()
  const tea = await createProduct(shop, { sellingPrice: 5, initialStock: 1000 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }])

  let isDone = false
  // Not awaited yet: the sales below have to run while the copy is being made.
  const made = shop.request('backup:create').finally(() => {
    isDone = true
  })
  // Counts the sale above, and then one more after each round, so at the end it equals all sales
  // of the shop.
  let sold = 1
  for (; !isDone; sold++) {
    await sell(shop, [{ productId: tea }])
    // Gives the backup's file work a turn of the event loop. If the sales ran on promises alone,
    // isDone might never change.
    await setImmediate()
  }
  const backup = await made

  const copy = inspect(join(shop.backups, backup.fileName))
  expect(copy.check).toBe('ok')
  expect(copy.sales).toBeGreaterThanOrEqual(1)
  // At least one sale must have come after the state that was copied. After three rounds sold is
  // 4, so the copy may hold one to three sales.
  expect(copy.sales).toBeLessThan(sold)
  expect(inspect(join(shop.mirror, backup.fileName))).toEqual(copy)
  expect(backup).toMatchObject({ kind: 'manual', createdByName: 'owner', schemaVersion: 'phase16' })
  expect((await shop.request('backup:list')).items).toContainEqual(backup)
  expect(await shop.request('backup:get-settings')).toMatchObject({ folder: shop.mirror })
  // Without its copy in the mirror, the newest backup is found in the shop's own folder.
  rmSync(join(shop.mirror, backup.fileName))
  expect(await shop.request('backup:get-settings')).toMatchObject({ folder: shop.backups })
  expect(auditTrail(shop.db, sql`"action" LIKE 'backup.%'`)).toEqual([
    [
      'backup.create.manual',
      'DatabaseBackup',
      backup.id,
      { fileName: backup.fileName, sizeBytes: backup.sizeBytes, checksumSha256: backup.checksumSha256 },
    ],
  ])
})

test('automatic backups are made when they are due, and only the newest stay on the list', async () => {
  // Set up before the shop opens, so that the shop's timers run on this clock.
  using clock = testClock()
  const folder = temporaryFolder()
  const shop = await open(folder)
  const listed = async (kind: string) =>
    (await shop.request('backup:list')).items.filter(item => item.kind === kind)
  const files = () => readdirSync(shop.backups).filter(name => name.endsWith('.db')).length
  const last = async () => (await shop.request('backup:get-settings')).lastAutomaticBackupAt

  await clock.advance(15_000)
  // Polled, because advancing the clock only starts the backup, whose file work takes real time.
  await expect.poll(last, { message: 'the first right after the start' }).toBe('2027-03-01T09:00:15.000Z')
  const manual = await shop.request('backup:create')
  const policy = { autoBackupEnabled: true, autoBackupIntervalHours: 24, autoBackupRetainCount: 2 }
  await shop.request('backup:update-settings', policy)
  for (const day of ['02', '03']) {
    // From 09:00:15 this leads to 08:00:15 on the next day, an hour short of the interval; the
    // hour after it makes the backup due.
    await clock.advance(23 * HOUR_MS)
    expect(await last()).not.toContain(`-${day}T`)
    await clock.advance(HOUR_MS)
    await expect.poll(last).toBe(`2027-03-${day}T09:00:15.000Z`)
  }
  // Three automatic backups were made and two are kept, so that of the first day has left the
  // list. The manual one doesn't count towards the two.
  expect((await listed('automatic')).map(({ createdAt }) => createdAt.slice(8, 10))).toEqual(['03', '02'])
  expect(await listed('manual')).toEqual([manual])
  // Three automatic files and one manual: leaving the list removes no file while the disk has
  // room.
  expect(files(), 'no file is removed').toBe(4)
  expect(readdirSync(shop.mirror)).toHaveLength(4)

  await shop.request('backup:update-settings', { ...policy, autoBackupEnabled: false })
  // Twice the interval passes, so a backup would have been made if the switch were ignored.
  await clock.advance(48 * HOUR_MS)
  expect(files()).toBe(4)
})

test('the mirror keeps fourteen backups and whatever else lies there, and a broken one fails no backup', async () => {
  const shop = await open()
  await shop.request('backup:create')
  // The days run from 10 to 23. The files are empty, as only their names matter here.
  const old = Array.from({ length: 14 }, (_, day) => `backup-202001${day + 10}-120000-0000.db`)
  for (const name of [...old, 'holiday.db', 'backup-notes.txt']) writeFileSync(join(shop.mirror, name), '')
  const { fileName } = await shop.request('backup:create')
  const names = readdirSync(shop.mirror)
  // Fourteen old backups and two new ones make sixteen, of which the two oldest, old[0] and
  // old[1], go. The fourteen that stay and the two other files make sixteen names.
  expect(names).toHaveLength(16)
  expect(names).toEqual(expect.arrayContaining([fileName, 'holiday.db', 'backup-notes.txt', old[13]]))
  expect(names).not.toContain(old[1])

  rmSync(shop.mirror, { recursive: true })
  writeFileSync(shop.mirror, 'a file where the folder was')
  // Must resolve although the mirror's path is now a file; the failure shows only as a warning.
  await shop.request('backup:create')
  expect(getDiagnostics()).toContainEqual(
    expect.objectContaining({
      level: 'warn',
      scope: 'backup',
      message: expect.stringMatching(/^Off-app backup copy failed: /),
    }),
  )
})

test('a check finds the damage that a backup took over from the shop', async () => {
  const shop = await open()
  await damageTables(shop, 'ZatcaAuditLog')
  // Opens the same folder again, now with the damaged database, so the copy takes the damage with
  // it.
  const next = await open(join(shop.file, '..'))
  const { id } = await next.request('backup:create')
  // The checksum was taken from the copy itself and so matches; only a look into the database
  // shows the damage.
  expect(await next.request('backup:validate', id)).toMatchObject({
    valid: false,
    checksumMatches: true,
    message: expect.stringContaining('already damaged'),
  })
})

testOnLinux('a shop whose folder of backups is gone still opens, and refuses to make one', async () => {
  const folder = temporaryFolder()
  // The link leads nowhere, so the folder can neither be made nor read. Reading it counts as
  // having no backups, while making one is refused.
  symlinkSync('/nowhere/unplugged', join(folder, 'backups'))
  const shop = await open(folder)
  await createProduct(shop)
  expect(await shop.request('backup:list')).toEqual({ items: [] })
  await expect(shop.request('backup:create')).rejects.toMatchObject({ code: 'VALIDATION_FAILED' })
})

test('a damaged list is built anew from the files, and damaged settings are the first ones again', async () => {
  const shop = await open()
  const backup = await shop.request('backup:create')
  // These values differ from the defaults, so the check further down can tell that the defaults
  // are back.
  await shop.request('backup:update-settings', {
    autoBackupEnabled: false,
    autoBackupIntervalHours: 5,
    autoBackupRetainCount: 5,
  })
  const { items } = await shop.request('backup:list')
  // Twenty bytes end in the middle of the JSON, so neither file can be parsed.
  for (const name of ['index.json', 'settings.json']) truncateSync(join(shop.backups, name), 20)

  // Asked for at the same time, so the second request can meet a rebuild that is already running
  // and has to get the same list.
  const [rebuilt, again] = await Promise.all([shop.request('backup:list'), shop.request('backup:list')])
  expect(rebuilt).toEqual(again)
  expect(rebuilt.items.map(({ id }) => id).sort()).toEqual(items.map(({ id }) => id).sort())
  expect(await shop.request('backup:validate', backup.id)).toMatchObject({ valid: true })
  expect(await shop.request('backup:get-settings')).toMatchObject({
    autoBackupEnabled: true,
    autoBackupIntervalHours: 24,
  })
  const aside = readdirSync(shop.backups).filter(name => name.includes('.json.unusable-'))
  // One for the list and one for the settings, each still with its 20 bytes: the unusable files
  // are kept, not overwritten.
  expect(aside).toHaveLength(2)
  for (const name of aside) expect(readFileSync(join(shop.backups, name))).toHaveLength(20)
})
