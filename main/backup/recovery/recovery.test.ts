/*
 * Checks the way back for a shop whose database is damaged or gone: which backup it is offered,
 * what is kept of the old file, and that no invoice number is given twice. Most tests take a shop
 * that closed after three sales, harm its files, and run a Recovery on them. They then open the
 * same folder again and make a sale, as its invoice number shows where the counter went on. The
 * shop has to be closed before its files are changed, and open again only after the recovery is
 * done.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, onTestFinished, test } from 'vitest'
import { openReadyDatabase, Restart } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { noFailingDisk, onFailingDisk } from '#main/testing/failing-disk/failing-disk.ts'
import { misplaceTable, spoilTables } from '#main/testing/failing-disk/spoil-pages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { numberNoteOf } from '../missing-sales/number-note.ts'
import { openBackedUpShop } from '../test-backed-up-shop.ts'
import { findSoundBackup } from './find-sound-backup.ts'
import { Recovery } from './recovery.ts'

const CHILD = join(import.meta.dirname, 'failing-disk.child.ts')

/**
 * A test that closes the shop itself closes it twice, since this also does so at the end.
 */
async function open(folder: string) {
  const shop = await openBackedUpShop(folder)
  onTestFinished(() => shop.close())
  return shop
}

/** A shop with a backup after its first and after its second sale, which closed after its third. */
async function closedShop() {
  const folder = temporaryFolder()
  const shop = await open(folder)
  const productId = await createProduct(shop, { initialStock: 100 })
  await startShift(shop)
  const backups: string[] = []
  for (let sale = 0; sale < 2; sale++) {
    await sell(shop, [{ productId }])
    // The newest comes first, so backups[0] holds two sales and backups[1] one.
    backups.unshift((await shop.request('backup:create')).fileName)
  }
  // No backup has this sale. INV-000003 is known just to the database and to what lies beside it,
  // while the newest backup ends at INV-000002.
  await sell(shop, [{ productId }])
  await shop.close()
  return { folder, productId, file: shop.file, backupsFolder: shop.backups, mirror: shop.mirror, backups }
}

const PLACES = {
  installed: false,
  userDataPath: '',
  projectRoot: join(import.meta.dirname, '../../..'),
  resourcesPath: '',
}

function recover(databaseFile: string, otherDatabases?: string[], mirror?: string): Recovery {
  const host = { onQuit() {}, quit() {}, relaunch: async () => undefined as never }
  const restart = new Restart(host, false)
  // Going back and beginning anew both end by asking for a restart, which must not outlive the
  // test.
  onTestFinished(() => restart.cancel())
  // Disconnects at once, because the recovery needs the file and not an open database.
  const createDatabase = (databaseFileOverride: string) =>
    openReadyDatabase({ ...PLACES, databaseFileOverride }).disconnect()
  return new Recovery({
    databaseFile,
    otherDatabases,
    restart,
    createDatabase,
    ...(mirror && { findMirror: async () => mirror }),
  })
}

/**
 * The first and last 4096 bytes stay, so the file still has the header of an SQLite database and
 * its usual length, but nothing useful between them.
 */
function overwriteMiddle(file: string): void {
  const bytes = readFileSync(file)
  writeFileSync(file, bytes.fill(0xa5, 4096, bytes.length - 4096))
}

test.each([
  ['whose middle is overwritten', overwriteMiddle],
  [
    "with another table's page in the place of its counters",
    (file: string) => misplaceTable(file, 'User', 'InvoiceSequence'),
  ],
  ['that is cut off', (file: string) => truncateSync(file, 100_000)],
  ['without its header', (file: string) => writeFileSync(file, readFileSync(file).fill(0, 0, 100))],
])(
  'a shop with a database %s goes back to its newest backup, and no number comes twice',
  async (_, damage) => {
    const { folder, productId, file } = await closedShop()
    damage(file)
    const damaged = readFileSync(file)
    await expect(open(folder)).rejects.toMatchObject({ name: 'DamagedDatabase', file })

    const recovery = recover(file)
    const { keptAs, lastInvoice } = await recovery.offer()
    // The backup alone gives 2. It is 3 where something newer than the backup can still be read.
    expect(lastInvoice).toMatch(/^INV-00000[23]$/)
    await expect(recovery.goBack({ lastInvoiceNumber: 'INV-000001' })).rejects.toThrow('lower than')
    // The typed number is checked before anything is prepared or replaced, so a refusal leaves the
    // damaged file as it was and the same recovery can be tried again.
    expect(readFileSync(file)).toEqual(damaged)

    await recovery.goBack({ lastInvoiceNumber: 'INV-000007' })
    expect(readFileSync(keptAs)).toEqual(damaged)
    const shop = await open(folder)
    // The third sale is lost with the damaged file. Its number isn't given again, as the typed 7
    // makes the next one 8.
    expect(shop.db.select().from(sales).all()).toHaveLength(2)
    expect(await sell(shop, [{ productId }])).toMatchObject({ invoiceNumber: 'INV-000008' })
  },
)

test.skipIf(noFailingDisk).each([
  ['', undefined],
  [', on a disk without second names', '1'],
])(
  'a shop whose file has an unreadable block goes back too%s, and keeps the rest of it',
  async (_, hasNone) => {
    const { folder, productId, file } = await closedShop()
    const [page = 0] = spoilTables(file, 'Sale')
    const damaged = readFileSync(file)
    // Waits for the child to end and returns what it printed. Node leaves a variable that is
    // undefined out of the child's environment, so the first case runs without NO_SECOND_NAMES.
    const answer = execFileSync(process.execPath, [CHILD, file], {
      env: { ...onFailingDisk(), NO_SECOND_NAMES: hasNone },
      encoding: 'utf8',
    })
    const { isSound, keptAs } = JSON.parse(answer)
    expect(isSound).toBe(false)
    // only a copy lacks the block itself
    if (hasNone) damaged.fill(0, (page - 1) * 4096, page * 4096)
    expect(readFileSync(keptAs).equals(damaged)).toBe(true)
    const shop = await open(folder)
    expect(await sell(shop, [{ productId }])).toMatchObject({ invoiceNumber: 'INV-000004' })
  },
)

/** SQLite skips the index while its schema doesn't know of it. */
function addRowWithoutIndex(file: string): void {
  // Each call opens a connection of its own, because SQLite reads the schema when it opens a file
  // and would otherwise go on with the one it knows. In defensive mode it would refuse to write to
  // sqlite_schema.
  const run = (statements: string) => {
    using db = new DatabaseSync(file, { defensive: false })
    db.exec(`PRAGMA writable_schema = ON; ${statements}`)
  }
  run('CREATE TABLE "Row" ("n" INTEGER); CREATE INDEX "Row_n" ON "Row"("n")')
  // The index loses its entry in the schema but keeps its pages, and "Kept" remembers the entry
  // with the page where the index begins.
  run(`CREATE TABLE "Kept" AS SELECT * FROM "sqlite_schema" WHERE "name" = 'Row_n';
    DELETE FROM "sqlite_schema" WHERE "name" = 'Row_n'`)
  // This row goes into the table alone. Once the entry is back, every page can be read, and just a
  // comparison of the index with its table finds the fault.
  run('INSERT INTO "Row" VALUES (1)')
  run('INSERT INTO "sqlite_schema" SELECT * FROM "Kept"; DROP TABLE "Kept"')
}

/** As after a power cut: the file still has the old page, which nobody can read, and the log the new one. */
function leaveLogOverDamage(file: string): void {
  const log = `${file}-wal`
  const db = new DatabaseSync(file)
  db.exec(`UPDATE "AppMetadata" SET "schemaVersion" = 'changed'`)
  // Both are read while the connection is open: closing it moves the log into the file and deletes
  // the log.
  const [old, changes] = [readFileSync(file), readFileSync(log)]
  db.close()
  writeFileSync(file, old)
  spoilTables(file, 'AppMetadata')
  // The log comes last, since a connection that closes in between would move it into the file. Its
  // copy of the page then stands in for the spoiled one.
  writeFileSync(log, changes)
}

// To SQLite an empty file is a valid database without tables, so a check of its pages alone would
// call the fifth case sound.
test.each<[string, boolean, (file: string) => unknown]>([
  ['nothing', true, () => {}],
  ['what its log replaces', true, leaveLogOverDamage],
  ['an index that lacks a row', false, addRowWithoutIndex],
  ['one damaged page', false, file => spoilTables(file, 'Sale')],
  ['all its content', false, file => writeFileSync(file, '')],
  ['the file itself', false, file => rmSync(file)],
])(
  'before it goes back, the shop looks whether it has lost more than a moment: %s',
  async (_, isSound, lose) => {
    const { file } = await closedShop()
    lose(file)
    expect((await recover(file).examine()).isSound).toBe(isSound)
  },
)

test("the numbers go on above those that the device's other business has given", async () => {
  const { file, backupsFolder, backups } = await closedShop()
  truncateSync(file, 100_000)
  const other = join(temporaryFolder(), 'cafe.db')
  copyFileSync(join(backupsFolder, backups[0] ?? ''), other)
  // The block closes this database before the recovery reads it.
  {
    using cafe = new DatabaseSync(other)
    cafe.exec('UPDATE "InvoiceSequence" SET "nextNumber" = 10501')
  }
  // The first path leads to no file, which must not keep the second from being asked. There the
  // next number is 10501, so the last one given is 10500, far above the shop's own 3.
  const recovery = recover(file, [join(backupsFolder, 'missing.db'), other])
  expect(await recovery.offer()).toMatchObject({ lastInvoice: 'INV-010500' })
  await expect(recovery.goBack({ lastInvoiceNumber: 'INV-000007' })).rejects.toThrow('lower than INV-010500')
})

// Where nobody types a number, the shop leaves a gap of 10000. With the note it goes from 3 to
// 10003 and sells 10004, then from 10004 to 20004 and sells 20005. Without it both rounds start
// from the backup's 2, and the damaged file kept by the first round adds a second gap: 10002, then
// 20002.
test.each([
  ['with', ['INV-010004', 'INV-020005']],
  ['without', ['INV-010003', 'INV-020003']],
])(
  'a failing disk that sends a shop %s a note of its numbers back to the same backup twice repeats none',
  async (noted, expected) => {
    const { folder, productId, file } = await closedShop()
    const numbers: unknown[] = []
    for (const minutes of [0, 1]) {
      truncateSync(file, 100_000)
      // Deleted in each round, as the shop that was opened in the round before has written a new
      // one.
      if (noted === 'without') rmSync(numberNoteOf(file))
      using _clock = testClock(new Date(Date.now() + minutes * 60_000).toISOString())
      await recover(file).goBack({ lastInvoiceNumber: null })
      const shop = await open(folder)
      numbers.push((await sell(shop, [{ productId }])).invoiceNumber)
      await shop.close()
    }
    expect(numbers).toEqual(expected)
  },
)

test('a backup that is damaged too is passed over, for its copy in the mirror or an older one', async () => {
  const { file, backupsFolder, mirror, backups } = await closedShop()
  const [newest = '', older = ''] = backups
  truncateSync(file, 100_000)
  // Asks anew each time, whereas a Recovery remembers the backup that it has found.
  const offered = async (findMirror?: () => Promise<string>) =>
    (await findSoundBackup(file, findMirror))?.file

  // without checksums, only SQLite can tell
  const list = join(backupsFolder, 'index.json')
  writeFileSync(
    list,
    readFileSync(list, 'utf8').replaceAll(/"checksumSha256": "\w+"/g, '"checksumSha256": null'),
  )
  overwriteMiddle(join(backupsFolder, newest))
  // Both places of one backup are tried before the next backup, so the newest one's copy in the
  // mirror wins over the older file.
  expect(await offered(async () => mirror)).toBe(join(mirror, newest))
  expect(await offered()).toBe(join(backupsFolder, older))

  // a list that has forgotten the older one
  const { items } = JSON.parse(readFileSync(list, 'utf8'))
  writeFileSync(list, JSON.stringify({ items: items.slice(0, 1) }))
  // The folder is searched for files that the list doesn't name, and they are tried as well.
  expect(await offered()).toBe(join(backupsFolder, older))

  overwriteMiddle(join(backupsFolder, older))
  expect(await offered()).toBeUndefined()
  // The mirror still has sound copies, but this recovery isn't told of a mirror.
  await expect(recover(file).goBack({ lastInvoiceNumber: null })).rejects.toThrow('not found')
  expect(await recover(file).inWords()).toContain('No sound backup')
})

test("a damaged shop is offered its own backups before newer ones of another till, and another shop's last", async () => {
  const { file, backupsFolder, mirror, backups } = await closedShop()
  const [newest = '', older = ''] = backups
  const stranger = await closedShop()
  truncateSync(file, 100_000)
  // the other till was set up from a backup of this one
  const otherTill = join(mirror, 'backup-20990101-090000-00ff.db')
  // Both names are of 2099, so by date alone these two would come before all of the shop's own.
  const strange = join(mirror, 'backup-20990102-090000-00ff.db')
  copyFileSync(join(backupsFolder, newest), otherTill)
  copyFileSync(join(stranger.backupsFolder, stranger.backups[0] ?? ''), strange)

  // Each round deletes what was found, so the list is the full order of preference. The last two
  // are told apart by their origin: the shop's own must still be known although its database is
  // cut off.
  for (const next of [
    join(backupsFolder, newest),
    join(mirror, newest), // what was noted of it is still there
    join(backupsFolder, older),
    join(mirror, older),
    otherTill,
    strange,
  ]) {
    expect((await findSoundBackup(file, async () => mirror))?.file).toBe(next)
    rmSync(next)
  }
})

test('a shop that came back on a new computer is offered that backup again, and not the empty shop before it', async () => {
  const { file, mirror } = await closedShop()
  const old = await closedShop()
  const cameFrom = join(mirror, 'backup-20200101-090000-00ff.db')
  // The shop's file now has the origin of the old business, while the backups beside it are of the
  // shop that was there before. Origin has to outweigh both the place and the early date of the
  // one in the mirror.
  for (const place of [cameFrom, file]) copyFileSync(join(old.backupsFolder, old.backups[0] ?? ''), place)
  expect((await findSoundBackup(file, async () => mirror))?.file).toBe(cameFrom)
})

test('a shop whose database is gone goes back to its backup, above every number that a file still knows', async () => {
  const { folder, productId, file } = await closedShop()
  rmSync(file)
  // A log left behind belongs to the lost file and must not be applied to the restored one.
  writeFileSync(`${file}-wal`, 'of the lost file')
  const recovery = recover(file)
  // The backup knows 2, so the 3 comes from the note beside the database.
  expect(await recovery.offer()).toMatchObject({ isGone: true, lastInvoice: 'INV-000003' })
  expect(await recovery.inWords()).toContain('is gone')
  await recovery.goBack({ lastInvoiceNumber: 'INV-000003' })
  const shop = await open(folder)
  expect(await sell(shop, [{ productId }])).toMatchObject({ invoiceNumber: 'INV-000004' })
  // The counter went on above the noted 3, so opening the shop finds no lost sales to give notice
  // of.
  expect(await shop.request('missing-sales:find')).toBeNull()
})

test('a shop whose whole folder is gone goes back to the copy in the mirror', async () => {
  const { mirror, productId } = await closedShop()
  // Nothing has made this folder yet, and no note or list in it can help.
  const folder = join(temporaryFolder(), 'retail')
  // The bare digit counts as INV-000003. It has to be typed, as the copy in the mirror ends at 2.
  await recover(join(folder, 'brisk-counter.db'), [], mirror).goBack({ lastInvoiceNumber: '3' })
  const shop = await open(folder)
  expect(await sell(shop, [{ productId }])).toMatchObject({ invoiceNumber: 'INV-000004' })
})

test('a shop without database and backups can begin anew, and gives no number again', async () => {
  const { folder, file, backupsFolder } = await closedShop()
  // Refused even though the shop is closed: while the file holds data, an empty shop may not take
  // its place.
  await expect(recover(file).beginAnew({ lastInvoiceNumber: null })).rejects.toThrow('is there after all')
  rmSync(file)
  rmSync(backupsFolder, { recursive: true })
  const recovery = recover(file)
  expect(await recovery.offer()).toMatchObject({ isGone: true, backupAt: null, lastInvoice: 'INV-000003' })
  // Just the note still knows the 3, and it is enough to refuse the 2. Nothing has been made by
  // then, so the next call can use the same recovery.
  await expect(recovery.beginAnew({ lastInvoiceNumber: '2' })).rejects.toThrow('lower than INV-000003')
  await recovery.beginAnew({ lastInvoiceNumber: '5' })
  const shop = await open(folder)
  // The new shop is empty, so the shift and the product of the old one are gone and a sale needs
  // both.
  await startShift(shop)
  const productId = await createProduct(shop, { initialStock: 1 })
  expect(await sell(shop, [{ productId }])).toMatchObject({ invoiceNumber: 'INV-000006' })
})
