/*
 * Opens a backed up shop in a temporary folder, takes away its list, its notes, a backup or the
 * answer of its mirror, and checks what can still be found, validated and restored. The files are
 * changed on the disk between two requests to the same open shop, so each answer has to come from
 * what lies there now. The last test calls `findBackups` directly, with a mirror of its own.
 */
import { cpSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { findBackups } from './find-backups.ts'
import { openBackedUpShop } from './test-backed-up-shop.ts'

/**
 * Given the folder of an earlier shop, it opens what lies there, which is how a test looks at the
 * result of a restore.
 */
async function open(folder = temporaryFolder()) {
  const shop = await openBackedUpShop(folder)
  onTestFinished(() => shop.close())
  return shop
}

test('without its list, the backups are found by their files and what was noted of them', async () => {
  const shop = await open()
  await shop.request('backup:create')
  const before = await shop.request('backup:list')
  // The next request has to write the list anew, not just answer without it.
  rmSync(join(shop.backups, 'index.json'))
  expect(await shop.request('backup:list')).toEqual(before)
  expect(readdirSync(shop.backups)).toContain('index.json')

  // Now the notes go too. The id and the kind must still come out, but the checksum stood only in
  // what was deleted, so it is null.
  for (const name of readdirSync(shop.backups)) if (name.endsWith('.json')) rmSync(join(shop.backups, name))
  const [found] = (await shop.request('backup:list')).items
  expect(found).toMatchObject({ id: before.items[0]?.id, kind: 'manual', checksumSha256: null })
})

test('a new computer shows the copies in the mirror, of this business alone, and restores one', async () => {
  const old = await open()
  const tea = await createProduct(old)
  const { id: backupId, fileName } = await old.request('backup:create')

  const folder = temporaryFolder()
  const mirror = join(folder, 'mirror')
  cpSync(old.mirror, mirror, { recursive: true })
  mkdirSync(join(mirror, 'cafe'))
  // The same bytes under another name, one folder deeper. Were subfolders read as well, the list
  // would hold two items, and `toMatchObject` compares the length of an array.
  cpSync(join(mirror, fileName), join(mirror, 'cafe', 'backup-20270301-090000-cafe.db'))
  const shop = await open(folder)
  const { items } = await shop.request('backup:list')
  expect(items).toMatchObject([{ id: backupId, folder: mirror }])
  expect(await shop.request('backup:validate', backupId)).toMatchObject({ valid: true })

  const damaged = 'backup-20270302-090000-bad0'
  // Overwrites 4,096 bytes in the middle. Name and length stay as they should be, so only reading
  // the content can show the damage.
  const bytes = readFileSync(join(mirror, fileName)).fill(7, 40_960, 45_056)
  writeFileSync(join(mirror, `${damaged}.db`), bytes)
  expect(await shop.request('backup:validate', damaged)).toMatchObject({ valid: false })

  const lastInvoiceNumber = null
  await shop.request('backup:restore', { backupId, confirmationPhrase: 'RESTORE', lastInvoiceNumber })
  const restored = await open(folder)
  expect(await restored.request('products:get', tea)).toMatchObject({ id: tea })
  // Neither the validation nor the restore may add, rename or remove anything in the mirror.
  expect(readdirSync(mirror).sort()).toEqual([fileName, `${damaged}.db`, 'cafe'].sort())
})

test('a backup whose file is gone is found in the mirror, with its checksum', async () => {
  const shop = await open()
  const backup = await shop.request('backup:create')
  // The list still names this backup, so its checksum is known and only the folder changes to the
  // mirror.
  rmSync(join(shop.backups, backup.fileName))
  expect((await shop.request('backup:list')).items).toEqual([{ ...backup, folder: shop.mirror }])
  expect(await shop.request('backup:validate', backup.id)).toMatchObject({
    valid: true,
    checksumMatches: true,
  })
})

test('a mirror that never answers keeps no backup from showing', async () => {
  using clock = testClock()
  const shop = await open()
  const { id } = await shop.request('backup:create')
  const found = findBackups(shop.file, () => new Promise(() => undefined))
  // While `found` is pending the race gives 'waiting', whose length is 7, so the poll goes on.
  // Each round moves the clock by the finder's whole patience of 2000 ms.
  await expect.poll(() => clock.advance(2000).then(() => Promise.race([found, 'waiting']))).toHaveLength(1)
  expect(await found).toMatchObject([{ record: { id }, file: join(shop.backups, `${id}.db`) }])
})
