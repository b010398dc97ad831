/*
 * Checks the level chosen from free space and data size, the folder a database file belongs to,
 * and the figures read from real temporary folders.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { classifyStorage, dataRootOf, GB, MB, readStorageStatus } from './storage-status.ts'

// With 3 GB of data the critical bound is 3 GB, so 2.5 GB free is critical. With 4 GB of data the
// low bound is 8 GB, so 6 GB free is low. A value equal to a bound gets the milder level.
test.each([
  [2.5 * GB, 3 * GB, 'critical'],
  [GB - 1, 0, 'critical'],
  [GB, 0, 'low'],
  [4 * GB, 100 * MB, 'low'],
  [6 * GB, 4 * GB, 'low'],
  [5 * GB, GB, 'ok'],
  [null, 3 * GB, 'ok'],
] as const)('%j free bytes beside %d of data are %s', (free, data, level) => {
  expect(classifyStorage(free, data)).toBe(level)
})

test.each([
  ['/data/brisk-counter.db', '/data'],
  ['/data/retail/brisk-counter.db', '/data'],
  ['/data/CAFE/brisk-counter.db', '/data'],
  ['/data/cafeteria/brisk-counter.db', '/data/cafeteria'],
])('%s belongs to the data in %s', (file, root) => {
  expect(dataRootOf(file)).toBe(root)
})

test('database files count, two folders deep', async () => {
  const root = temporaryFolder()
  mkdirSync(join(root, 'cafe/backups/deeper'), { recursive: true })
  // The sizes that count are powers of ten, so the sum of 1111 shows that each was added once. The
  // two files of 7 bytes, one by its name and one by its depth, must not count.
  writeFileSync(join(root, 'a.db'), 'x'.repeat(1))
  writeFileSync(join(root, 'a.DB-WAL'), 'x'.repeat(10))
  writeFileSync(join(root, 'a.db.txt'), 'x'.repeat(7))
  writeFileSync(join(root, 'cafe/a.db-shm'), 'x'.repeat(100))
  writeFileSync(join(root, 'cafe/backups/a.db'), 'x'.repeat(1000))
  writeFileSync(join(root, 'cafe/backups/deeper/a.db'), 'x'.repeat(7))
  const status = await readStorageStatus(root)
  expect(status.dataBytes).toBe(1111)
  expect(status.freeBytes).toBeGreaterThan(0)
  expect(status.totalBytes).toBeGreaterThan(Number(status.freeBytes))
})

test('a folder that cannot be read has no figures, and raises no alarm', async () => {
  const status = await readStorageStatus(join(temporaryFolder(), 'missing'))
  expect(status).toMatchObject({ dataBytes: 0, freeBytes: null, totalBytes: null, level: 'ok' })
})
