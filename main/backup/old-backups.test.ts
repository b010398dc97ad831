/*
 * Checks which backup files a shop deletes when its disk runs short, and that everything else in
 * the folder stays. A whole shop runs in a temporary folder under a test clock, and its disk is a
 * plain object whose sizes a test changes between two steps. A test moves the clock, then polls
 * until the shop's own work shows in the folder or the settings. The last test calculates the
 * shortage alone, without a shop.
 */
import { readdirSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import '#main/testing/programming-errors.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { testOnLinux } from '#main/testing/test-on-linux.ts'
import { missingRoom } from './disk-room.ts'
import { openBackedUpShop } from './test-backed-up-shop.ts'

const HOUR_MS = 3_600_000
const TILL_BYTES = 200 * 1024 ** 2

/** A shop that keeps one automatic backup on its list, and has made four. Its disk is as full as the test says. */
async function openWithOldBackups(clock: ReturnType<typeof testClock>) {
  // The shop is handed this same object at each look, so a later Object.assign changes what it
  // sees. Infinity keeps the disk from being short while the four backups are made.
  const disk = { freeBytes: Infinity, totalBytes: 0 }
  const folder = temporaryFolder()
  const shop = await openBackedUpShop(folder, async () => disk)
  onTestFinished(() => shop.close())
  const files = () => readdirSync(shop.backups).filter(name => name.endsWith('.db'))
  await shop.request('backup:update-settings', {
    autoBackupEnabled: true,
    autoBackupIntervalHours: 1,
    autoBackupRetainCount: 1,
  })
  const last = async () => (await shop.request('backup:get-settings')).lastAutomaticBackupAt
  await clock.advance(15_000)
  for (const hour of ['09', '10', '11', '12']) {
    // The clock must not move on before this hour's backup is noted as done. After the fourth it
    // stays at 12:00:15.
    await expect.poll(last).toBe(`2027-03-01T${hour}:00:15.000Z`)
    if (hour !== '12') await clock.advance(HOUR_MS)
  }
  // Just the fourth is still on the list, yet all four files are there. The tests slice this
  // snapshot as oldest first.
  return { ...shop, disk, files, last, automatic: files() }
}

test('when the disk gets full, the oldest automatic backups that left the list go, and nothing else', async () => {
  using clock = testClock()
  const shop = await openWithOldBackups(clock)
  const { automatic, disk, files } = shop
  const { fileName: manual } = await shop.request('backup:create')
  // The first is named like the shop's own, but no list or note calls it automatic. The third was
  // asked for by hand.
  const others = ['backup-20200101-000000-5afe.db', 'before-track-split-20200101-000000.db', manual]
  for (const name of others.slice(0, 2)) writeFileSync(join(shop.backups, name), 'kept')
  expect(files().sort()).toEqual([...automatic, ...others].sort())

  // half a database is missing until a tenth of the disk is free
  const half = statSync(shop.file).size / 2
  // A tenth of this disk is TILL_BYTES + 5 halves and 4 halves are free beside TILL_BYTES, so one
  // half is missing. A single backup of about two halves covers that, and just the oldest goes.
  Object.assign(disk, { freeBytes: TILL_BYTES + 4 * half, totalBytes: 10 * (TILL_BYTES + 5 * half) })
  const { fileName: next } = await shop.request('backup:create')
  expect(files().sort()).toEqual([...automatic.slice(1), ...others, next].sort())

  // a list that was built anew still knows which are automatic, and the hourly look finds the rest
  rmSync(join(shop.backups, 'index.json'))
  Object.assign(disk, { freeBytes: 0 })
  await clock.advance(HOUR_MS)
  await expect.poll(() => files().sort()).toEqual([...automatic.slice(3), ...others, next].sort())
})

test('of the backups of an earlier version, only those go that its list named as automatic', async () => {
  using clock = testClock()
  const { automatic, backups, disk, files, last } = await openWithOldBackups(clock)
  for (const name of readdirSync(backups)) if (name.endsWith('.db.json')) rmSync(join(backups, name))
  // The backup of 13:00 pushes that of 12:00 off a list that still names it as automatic. The
  // three before it had left the list already, so without their notes nothing tells what they are.
  await clock.advance(HOUR_MS)
  await expect.poll(last).toContain('T13:')
  const newest = files().at(-1)
  Object.assign(disk, { freeBytes: 0 })
  await clock.advance(HOUR_MS)
  await expect.poll(files).toEqual([...automatic.slice(0, 3), newest])
})

testOnLinux(
  'a clock that went back costs neither the latest backup nor its copy, and a dead link keeps no old one',
  async () => {
    using clock = testClock()
    const { backups, disk, files, mirror } = await openWithOldBackups(clock)
    symlinkSync('/nowhere', join(backups, 'backup-20200101-000000-dead.db'))
    for (let day = 10; day < 20; day++) writeFileSync(join(mirror, `backup-202701${day}-000000-beef.db`), '')
    // This leads from 2027-03-01 to 2026-02-28: the next backup is the latest one made, yet its
    // name sorts before the shop's others and before the ten in the mirror.
    await clock.advance(-366 * 24 * HOUR_MS)
    // the next start finds that the last backup is of the future
    const later = await openBackedUpShop(dirname(backups), async () => disk)
    onTestFinished(() => later.close())
    await clock.advance(15_000)
    // The four automatic ones, the dead link and the new one of 2026.
    await expect.poll(files).toHaveLength(6)
    const latest = files().filter(name => name.startsWith('backup-2026'))
    await expect.poll(() => readdirSync(mirror)).toEqual(expect.arrayContaining(latest))
    Object.assign(disk, { freeBytes: 0, totalBytes: 1e12 })
    await clock.advance(HOUR_MS)
    await expect.poll(files).toEqual(['backup-20200101-000000-dead.db', ...latest])
  },
)

// Three times 33 is 99, which fits into 100. With 99 free, a tenth of 1000 lacks 1. Three times 70
// is 210, so 10 are missing from 200 although a tenth is free.
test.each([
  ['a tenth of the disk is free', { freeBytes: 100, totalBytes: 1000 }, 33, 0],
  ['less than a tenth is free', { freeBytes: 99, totalBytes: 1000 }, 1, 1],
  ['less than three times the database is free', { freeBytes: 200, totalBytes: 1000 }, 70, 10],
])('%s: what is missing', async (_case, disk, databaseBytes, missing) => {
  expect(await missingRoom('', databaseBytes, async () => disk)).toBe(missing)
})
