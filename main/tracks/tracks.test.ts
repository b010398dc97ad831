/*
 * Runs whole starts of a device on real database files and checks which database opens, with which
 * rows and numbers. Most tests furnish the device database, choose a track and start again, since
 * a choice takes effect only at the next start. Files are damaged, removed or replaced between
 * runs, usually after a stop, so that no open connection writes to them. The notices and the error
 * of the next start then show how the loss was judged.
 */
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmdirSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { MissingSales } from '#main/backup/index.ts'
import { companyProfiles } from '#main/documents/tables.ts'
import { zatcaCertificates, zatcaConfigurations, zatcaDevices } from '#main/einvoicing/tables.ts'
import { createDatabaseRuntime, type Db, damagedNameOf, openDatabase } from '#main/runtime/index.ts'
import { restoredAt } from '#main/settings/index.ts'
import { branchProfiles, invoiceSequences, systemSettings } from '#main/settings/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { findWayBack } from './find-way-back.ts'
import { TestDevice } from './test-device.ts'

const id = 'default'

/**
 * Gives the database one row of each kind that tracks share. The certificate refers to the device
 * "unit", so the device goes in before it.
 */
function furnish(db: Db): void {
  db.transaction(tx => {
    tx.insert(companyProfiles).values({ id, name: 'Rose', legalName: 'Rose Trading' }).run()
    tx.insert(systemSettings).values({ id, defaultTaxRateBps: 500 }).run()
    tx.insert(branchProfiles).values({ id, name: 'Olaya', code: 'R1', returnPolicy: 'Seven days' }).run()
    // The next number is 80, so 79 is the last one given. Later tests count from here.
    tx.insert(invoiceSequences).values({ id, prefix: 'ROSE', nextNumber: 80 }).run()
    tx.insert(zatcaConfigurations)
      .values({ environment: 'production', vatNumber: '3', invoiceTypes: '0100', isEnabled: true })
      .run()
    tx.insert(zatcaDevices)
      .values({ id: 'unit', commonName: 'till', egsSerialNumber: '1', environment: 'production' })
      .run()
    tx.insert(zatcaCertificates)
      .values({ deviceId: 'unit', type: 'production', binarySecurityToken: 'token' })
      .run()
  })
}

/**
 * Branch and numbering are left out, as their copies may differ from the source: a branch takes
 * the layout of its track, and a higher invoice number stays.
 */
const SHARED = [companyProfiles, systemSettings, zatcaConfigurations, zatcaDevices, zatcaCertificates]
const sharedRowsOf = (db: Db) => SHARED.map(table => db.select().from(table).all())
const branchOf = (db: Db) => db.select().from(branchProfiles).get()
const numberingOf = (db: Db) => db.select().from(invoiceSequences).get()
const rename = (db: Db, name: string) =>
  db.transaction(tx => tx.update(companyProfiles).set({ name }).run().changes)
const nameOf = (db: Db) => db.select().from(companyProfiles).get()?.name

const signedOf = (db: Db) => db.select().from(zatcaDevices).get()?.currentIcv

/**
 * Stands in for sales by moving both counters at once. With 120, the last invoice given is 119.
 */
function sellUpTo(db: Db, nextNumber: number, prefix: string): void {
  db.transaction(tx => {
    tx.update(invoiceSequences).set({ nextNumber, prefix }).run()
    tx.update(zatcaDevices).set({ currentIcv: nextNumber }).run()
  })
}

test('a device splits into two tracks, and each opens with what the shop shares', async () => {
  const device = new TestDevice()
  const archives = () => readdirSync(device.file('backups'))

  const first = await device.start()
  expect(await first.track()).toBeNull()
  furnish(first.db)
  const shared = sharedRowsOf(first.db)
  // an open reader keeps the last writes in the WAL file
  const onlooker = openDatabase(device.file('brisk-counter.db'))
  expect(nameOf(onlooker)).toBe('Rose')
  expect(await first.choose('cafe')).toEqual({ track: 'cafe', restarting: true })

  const cafe = await device.start()
  expect(await cafe.track()).toBe('cafe')
  // The café must hold the same rows as the device database, except for the time of the last
  // change, which the copy may set anew.
  expect(sharedRowsOf(cafe.db)).toEqual(shared.map(rows => rows.map(withNewTime)))
  // The name of the branch comes along, but its layout is the café's and its return policy stays
  // behind.
  expect(branchOf(cafe.db)).toMatchObject({ name: 'Olaya', templateLayout: 'cafe', returnPolicy: null })
  expect(numberingOf(cafe.db)).toMatchObject({ prefix: 'ROSE', nextNumber: 80 })
  expect(JSON.parse(readFileSync(device.file('track-state.json'), 'utf8'))).toEqual({
    lastTrack: 'cafe',
    lastBook: device.file('cafe', 'brisk-counter.db'),
    splitAt: expect.stringMatching(/^\d{4}-.+Z$/),
  })
  expect(archives()).toEqual([expect.stringMatching(/^before-track-split-\d{8}-\d{6}\.db$/)])
  // The archive has to contain the name even though the onlooker kept the last writes out of the
  // main file.
  const archive = openDatabase(device.file('backups', String(archives()[0])))
  expect(nameOf(archive)).toBe('Rose')
  archive.close()
  onlooker.close()

  rename(cafe.db, 'Rose Café')
  sellUpTo(cafe.db, 120, 'ROSE')
  // The service charge policy belongs to one track. The store must not receive it, and the café
  // must still have it on the way back.
  cafe.db.transaction(tx => tx.update(branchProfiles).set({ serviceChargePolicy: 'after_tax' }).run().changes)
  mkdirSync(device.file('track-state.json.tmp')) // makes writing the state file fail
  // No choice is pending, so this start has to open the café without writing the state file, and
  // without copying the device's older name over the new one.
  const second = await device.start()
  rmdirSync(device.file('track-state.json.tmp'))
  expect(nameOf(second.db)).toBe('Rose Café')
  // Only the first split archives the device database.
  expect(archives()).toHaveLength(1)
  await second.choose('retail')

  const retail = await device.start()
  expect(await retail.track()).toBe('retail')
  expect(nameOf(retail.db)).toBe('Rose Café')
  expect(branchOf(retail.db)).toMatchObject({ templateLayout: 'retail', serviceChargePolicy: 'before_tax' })
  expect(numberingOf(retail.db)).toMatchObject({ nextNumber: 120 })
  expect(signedOf(retail.db)).toBe(120)

  rename(retail.db, 'Rose Store')
  // The store's counter is set below the café's 120, to see which of the two numbers wins on the
  // way back.
  sellUpTo(retail.db, 90, 'SHOP')
  retail.db.transaction(tx => tx.update(branchProfiles).set({ name: 'Malaz' }).run().changes)
  await retail.choose('cafe')

  const back = await device.start()
  expect(nameOf(back.db)).toBe('Rose Store')
  expect(branchOf(back.db)).toMatchObject({
    name: 'Malaz',
    templateLayout: 'cafe',
    serviceChargePolicy: 'after_tax',
  })
  // The prefix comes from the store, but the number stays at the greater of 90 and 120, so that no
  // number is issued twice.
  expect(numberingOf(back.db)).toMatchObject({ prefix: 'SHOP', nextNumber: 120 })
  expect(signedOf(back.db)).toBe(120)
  expect(archives()).toHaveLength(1)
  expect(device.told).toEqual([])
})

/**
 * Accepts any text as the time of the last change and leaves rows without that column as they are.
 * It may stand below its first use because test bodies run after the module has loaded.
 */
const withNewTime = (row: object) => ('updatedAt' in row ? { ...row, updatedAt: expect.any(String) } : row)

// Cut-off JSON fails to parse, a lone lastTrack fails the schema, and a removed file can't be
// read. All three make findTrackState return undefined, so the state is rebuilt from the
// databases.
test.each([
  ['spoilt', (file: string) => writeFileSync(file, '{"lastTrack": "re')],
  ['incomplete', (file: string) => writeFileSync(file, '{"lastTrack": "cafe"}')],
  ['gone', (file: string) => rmSync(file)],
])('when the state file is %s, the track used last opens with its own rows', async (_fault, damage) => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  await first.choose('cafe')
  await (await device.start()).choose('retail')
  const retail = await device.start()
  rename(retail.db, 'Newer')
  // The store is now at 90 and the café still at 80, which makes the store the track used last.
  sellUpTo(retail.db, 90, 'ROSE')
  device.stop()
  // The café's file is dated a minute ahead, so a choice by time instead of by counter would open
  // the wrong track.
  const later = Date.now() / 1000 + 60
  utimesSync(device.file('cafe', 'brisk-counter.db'), later, later)
  const archives = readdirSync(device.file('backups'))
  damage(device.file('track-state.json'))

  const next = await device.start()
  expect(await next.track()).toBe('retail')
  expect(nameOf(next.db)).toBe('Newer')
  // A new archive would mean that the loss was taken for a first split.
  expect(readdirSync(device.file('backups'))).toEqual(archives)
  expect(device.told).toEqual([expect.stringContaining('store data was opened')])
})

/** Breaks a foreign key, so that copying the shared rows fails. */
const spoilReference = (db: Db) =>
  db.execute(`PRAGMA foreign_keys = OFF; UPDATE "ZatcaCertificate" SET "deviceId" = 'gone'`)

test('a track without the shared rows stays closed, and the next start tries again', async () => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  // The certificate now points to a device that doesn't exist, so the target's foreign keys reject
  // the copy.
  spoilReference(first.db)
  await first.choose('cafe')

  const second = await device.start()
  expect(await second.track()).toBeNull()
  expect(device.told).toEqual([expect.stringContaining('café data could not be set up')])
  const cafeFile = device.file('cafe', 'brisk-counter.db')
  // SQLite removes the WAL file when the last connection closes, so one that remains shows that
  // the rejected café database was never disconnected.
  expect(existsSync(`${cafeFile}-wal`), 'left open').toBe(false)
  const cafe = openDatabase(cafeFile)
  // The copy is one transaction: the company row, which was copied before the failure, must be
  // gone too.
  expect(sharedRowsOf(cafe).flat()).toEqual([])
  cafe.close()

  // Removes the row that stood in the way. The choice of the café is still in the state file, so
  // the next start needs no new one.
  second.db.transaction(
    tx => tx.delete(zatcaCertificates).where(eq(zatcaCertificates.deviceId, 'gone')).run().changes,
  )
  const third = await device.start()
  expect(await third.track()).toBe('cafe')
  expect(numberingOf(third.db)).toMatchObject({ nextNumber: 80 })
  const [archive, ...others] = readdirSync(device.file('backups'))
  expect(others).toEqual([])
  const archived = openDatabase(device.file('backups', String(archive)))
  // The archive still has the faulty certificate, so it dates from the first attempt and wasn't
  // replaced at the second.
  expect(archived.select().from(zatcaCertificates).all(), 'archived once, at first').toHaveLength(1)
  archived.close()
})

test('a first choice that failed does not count as the track used last', async () => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  spoilReference(first.db)
  await first.choose('cafe')
  await device.start()
  // The café's file exists by now, but it never took over the number 80. Its lower counter must
  // keep the rebuilt state from naming it.
  rmSync(device.file('track-state.json'))
  expect(await (await device.start()).track()).toBeNull()
})

/** As the backup service leaves it. */
const backUp = (file: string) => {
  // Creates the folder if needed, so this works for the device database and for a track alike.
  mkdirSync(join(dirname(file), 'backups'), { recursive: true })
  copyFileSync(file, join(dirname(file), 'backups', 'backup-20270301-090000-00ff.db'))
}

/**
 * Leaves a valid SQLite file without a single table: creating and dropping one makes SQLite write
 * the file. The database closes at the end of the function, through "using".
 */
function removeTables(file: string): void {
  rmSync(file)
  using db = new DatabaseSync(file)
  db.exec('PRAGMA journal_mode = WAL; CREATE TABLE "Gone" ("id"); DROP TABLE "Gone"')
}

test.each([
  ['missing', (file: string) => rmSync(file)],
  ['empty', (file: string) => writeFileSync(file, '')],
  ['without tables', removeTables],
  ['set aside as damaged', (file: string) => renameSync(file, damagedNameOf(file))],
])('where the device knows the shop, a database that is %s is no new shop', async (fault, lose) => {
  const device = new TestDevice()
  const deviceFile = device.file('brisk-counter.db')
  const retailFile = device.file('retail', 'brisk-counter.db')
  const first = await device.start()
  device.stop()
  // Read after the stop, when the closed database is complete in its main file. The copy brings
  // the device database back further down.
  const bytes = readFileSync(deviceFile)
  const loseKnown = (file: string) => {
    // the damaged file that is kept says enough
    if (fault !== 'set aside as damaged') backUp(file)
    lose(file)
  }
  loseKnown(deviceFile)
  // No track has been used yet, so the device database can't be replaced by a new one and the
  // start has to fail.
  await expect(device.start()).rejects.toMatchObject({ name: 'DamagedDatabase', file: deviceFile })
  writeFileSync(deviceFile, bytes)

  // The handlers of the stopped run still serve here, because this choice only writes the state
  // file.
  await first.choose('retail')
  await device.start()
  device.stop()
  loseKnown(retailFile)
  const retailGone = { name: 'DamagedDatabase', file: retailFile }
  await expect(device.start()).rejects.toMatchObject(retailGone)
  // Choosing the café doesn't help: the store is opened as the source of the shared rows, and its
  // loss stops the start.
  chooseNext(device, 'cafe')
  await expect(device.start()).rejects.toMatchObject(retailGone)
  lose(deviceFile)
  // Without the device database and the state file, what lies beside the store's database must
  // still identify it.
  rmSync(device.file('track-state.json'))
  await expect(device.start()).rejects.toMatchObject(retailGone)
})

/** A store that has given 79 invoice numbers, and whose owner chooses a café beside a backup of another device's. */
async function chooseCafeBeside(backup: { nextNumber: number }) {
  const device = new TestDevice()
  const mirror = temporaryFolder()
  // Only the café has backups elsewhere; every other request gets the device's own folder.
  const findMirror = async (track?: BusinessTrack) => (track === 'cafe' ? mirror : device.folder)
  const first = await device.start()
  furnish(first.db)
  await first.choose('retail')
  const retail = await device.start({}, findMirror)
  // The backup is a copy of the store with its counter changed, so that it passes for one of
  // another till.
  await retail.db.copyTo(join(mirror, 'backup-20270301-090000-00ff.db'))
  {
    using strange = new DatabaseSync(join(mirror, 'backup-20270301-090000-00ff.db'))
    strange.prepare('UPDATE "InvoiceSequence" SET "nextNumber" = ?').run(backup.nextNumber)
  }
  await retail.choose('cafe')
  const cafeFile = device.file('cafe', 'brisk-counter.db')
  // The café has no file here, but its backup folder isn't empty. The start has to stop and leave
  // it to the owner whether the business is new.
  await expect(device.start({}, findMirror)).rejects.toMatchObject({
    name: 'DamagedDatabase',
    file: cafeFile,
  })
  const recovery = device.recoveryOf(cafeFile, () => findMirror('cafe'))
  return { device, mirror, recovery, start: () => device.start({}, findMirror) }
}

test("a business that is new here begins empty beside another's backups, and counts on from the open one", async () => {
  const { device, mirror, recovery, start } = await chooseCafeBeside({ nextNumber: 5000 })
  expect(recovery.isNewHere).toBe(true)
  expect(await recovery.offer()).toMatchObject({
    backupAt: '2027-03-01T09:00:00.000Z',
    backupFolder: mirror,
    mayReturn: true,
  })
  // The owner declares the business new and names no last invoice. It must continue with the open
  // store's 80 and ignore the 5000 in the backup.
  await recovery.beginAnew({ lastInvoiceNumber: null })
  const cafe = await start()
  expect(await cafe.track()).toBe('cafe')
  expect(numberingOf(cafe.db)).toMatchObject({ prefix: 'ROSE', nextNumber: 80 })
  // Beginning anew must not be recorded as a restore.
  expect(restoredAt(cafe.db)).toBeUndefined()
  expect(device.told).toEqual([])
})

// In the first case the backup ends at 4999, the owner reports 5060 as the last invoice, and 5061
// comes next. In the second, the backup's 50 lies below the store's 80, so no number is asked for
// and 80 stands.
test.each([
  ['comes from a lost computer, which has sold since', 5000, 'ROSE-004999', 5061],
  ['is behind the open business', 50, null, 80],
])('a business that is new here goes back to a backup that %s', async (_, nextNumber, asked, next) => {
  const { recovery, start } = await chooseCafeBeside({ nextNumber })
  expect(await recovery.offer()).toMatchObject({ lastInvoice: asked })
  await recovery.goBack({ lastInvoiceNumber: asked && 'ROSE-005060' })
  expect(numberingOf((await start()).db)).toMatchObject({ nextNumber: next })
})

test('a business that its own folder still knows has lost its file, and one without backups just begins', async () => {
  const device = new TestDevice()
  const mirror = temporaryFolder()
  const findMirror = async () => mirror
  await (await device.start()).choose('retail')
  await (await device.start({}, findMirror)).choose('cafe')
  // The folder for backups is empty, so the café may begin without asking the owner.
  const cafe = await device.start({}, findMirror)
  expect(await cafe.track()).toBe('cafe')
  await cafe.choose('retail')
  await (await device.start({}, findMirror)).choose('cafe')
  device.stop()
  const cafeFile = device.file('cafe', 'brisk-counter.db')
  // This backup lies in the café's own folder, unlike the ones found through findMirror. It proves
  // that the café existed on this device, and so it isn't new here.
  backUp(cafeFile)
  rmSync(cafeFile)
  await expect(device.start({}, findMirror)).rejects.toMatchObject({ file: cafeFile })
  expect(device.recoveryOf(cafeFile, findMirror).isNewHere).toBe(false)
})

/**
 * Writes the choice straight into the state file, for tests where no run is up to take the
 * request. The other fields stay as they are.
 */
function chooseNext(device: TestDevice, nextTrack: BusinessTrack): void {
  const stateFile = device.file('track-state.json')
  const state = JSON.parse(readFileSync(stateFile, 'utf8'))
  writeFileSync(stateFile, JSON.stringify({ ...state, nextTrack }))
}

test('a chosen track that cannot be opened is given up for the one used last', async () => {
  const device = new TestDevice()
  await (await device.start()).choose('cafe')
  await (await device.start()).choose('retail')
  await (await device.start()).choose('cafe')
  device.stop()
  const cafeFile = device.file('cafe', 'brisk-counter.db')
  rmSync(cafeFile)
  // A folder in place of the file can't be opened, but doesn't count as a damaged database.
  // Start-up may therefore give up the choice instead of stopping.
  mkdirSync(cafeFile)

  expect(await (await device.start()).track()).toBe('retail')
  // The choice was removed from the state at the start before, so this one neither tries the café
  // nor adds a second notice.
  expect(await (await device.start()).track()).toBe('retail')
  expect(device.told).toEqual([expect.stringContaining('café data could not be opened')])
})

test('a chosen track takes over the numbers that the last one has lost with its log', async () => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  await first.choose('retail')
  await (await device.start()).choose('cafe')
  device.stop()
  const databaseFileOverride = device.file('retail', 'brisk-counter.db')
  const places = { installed: false, userDataPath: '', projectRoot: '', databaseFileOverride }
  const retail = createDatabaseRuntime(places)
  // Has to follow the database before the counter moves, so that the sales up to 95 are known
  // outside it.
  new MissingSales(retail).follow(() => false)
  sellUpTo(retail.client, 96, 'ROSE')
  retail.disconnect()
  {
    using lost = new DatabaseSync(databaseFileOverride)
    // Sets the counter back to 80, as if the latest writes had been lost. The café must still
    // begin at 96, or it would repeat the numbers 80 to 95.
    lost.exec('UPDATE "InvoiceSequence" SET "nextNumber" = 80')
  }
  expect(numberingOf((await device.start()).db)).toMatchObject({ nextNumber: 96 })
})

test('a chosen track goes on above the numbers of one that cannot be read for now', async () => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  await first.choose('retail')
  const retail = await device.start()
  sellUpTo(retail.db, 90, 'SHOP')
  await retail.choose('cafe')
  device.stop()
  const retailFile = device.file('retail', 'brisk-counter.db')
  // The backup knows 89 as the last invoice given, so the café has to continue with 90 although
  // the store itself can't be read.
  backUp(retailFile)
  rmSync(retailFile)
  mkdirSync(retailFile)
  const cafe = await device.start()
  expect(numberingOf(cafe.db)).toMatchObject({ nextNumber: 90 })
  expect(device.told).toEqual([expect.stringContaining('Check the invoice numbering')])
})

test('no other business opens in place of a damaged one', async () => {
  const device = new TestDevice()
  await (await device.start()).choose('cafe')
  await (await device.start()).choose('retail')
  await device.start()
  device.stop()
  const deviceFile = device.file('brisk-counter.db')
  const retailFile = device.file('retail', 'brisk-counter.db')
  const cafeFile = device.file('cafe', 'brisk-counter.db')
  // The healthy bytes are kept to bring the store back later in the test.
  const retail = readFileSync(retailFile)
  writeFileSync(retailFile, 'no database')
  const retailDamaged = { name: 'DamagedDatabase', file: retailFile }
  await expect(device.start()).rejects.toMatchObject(retailDamaged)
  // The damaged store is itself the track used last and no choice is pending, so there is nothing
  // to return to.
  expect(findWayBack(deviceFile, retailFile)).toBeUndefined()
  chooseNext(device, 'cafe')
  await expect(device.start()).rejects.toMatchObject(retailDamaged)
  // The café was opened before the damage to the store was found, and must be closed again when
  // the start fails.
  expect(existsSync(`${cafeFile}-wal`), 'left open').toBe(false)
  // Rebuilding the state has to fail as well, instead of passing over the damaged store and naming
  // the café.
  rmSync(device.file('track-state.json'))
  await expect(device.start()).rejects.toMatchObject(retailDamaged)

  // with the café damaged, the store that was used last can go on
  writeFileSync(retailFile, retail)
  // The state file was removed above, so this start rebuilds it from the two readable tracks
  // before the café is chosen.
  await (await device.start()).choose('cafe')
  device.stop()
  writeFileSync(cafeFile, 'no database')
  await expect(device.start()).rejects.toMatchObject({ name: 'DamagedDatabase', file: cafeFile })
  // Clears the pending choice, so that the next start opens the store and leaves the damaged café
  // alone.
  findWayBack(deviceFile, cafeFile)?.()
  expect(await (await device.start()).track()).toBe('retail')
})

test('a damaged device database is set aside once the shop works on a database of its own', async () => {
  const device = new TestDevice()
  const first = await device.start()
  furnish(first.db)
  await first.choose('retail')
  const { db } = await device.start()
  const shared = sharedRowsOf(db)
  device.stop()
  writeFileSync(device.file('brisk-counter.db'), 'no database')

  // The store has its own copy of the shared rows, so replacing the device database must not
  // change them.
  expect(sharedRowsOf((await device.start()).db)).toEqual(shared)
  const kept = readdirSync(device.folder).filter(name => name.startsWith('brisk-counter-damaged-'))
  // The damaged file is kept under its new name with its content unchanged.
  expect(kept.map(name => readFileSync(device.file(name), 'utf8'))).toEqual(['no database'])
  expect(device.told).toEqual([expect.stringContaining(String(kept[0]))])
})

test('a damaged device database that the shop still works on is no new shop', async () => {
  const device = new TestDevice()
  await device.start()
  device.stop()
  const file = device.file('brisk-counter.db')
  writeFileSync(file, 'no database')
  // No track has taken over yet, so the failure reaches the caller instead of the file being set
  // aside for an empty one.
  await expect(device.start()).rejects.toMatchObject({ name: 'DamagedDatabase', file })
})
