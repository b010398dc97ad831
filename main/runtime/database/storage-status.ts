/*
 * Measures how much room the database files take and how much their volume has left, and turns
 * both into a warning level. The folder walk and the volume query run side by side, and a failed
 * read in either doesn't fail the status: unreadable entries count as zero bytes, and an
 * unreadable volume gives null figures, which classify as ok.
 */
import { readdir, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { StorageStatus } from '#contract/runtime.ts'
import { recordError } from '../diagnostics/index.ts'
import { readDiskSpace } from '../files/disk-space.ts'
import { isoNow } from '../time/clock.ts'

export const MB = 1024 ** 2
export const GB = 1024 ** 3

const SUBFOLDER_LEVELS = 2

/** The folder that the device database and the databases of both tracks share. */
export function dataRootOf(databaseFile: string): string {
  const folder = dirname(databaseFile)
  return /^(retail|cafe)$/i.test(basename(folder)) ? dirname(folder) : folder
}

export async function readStorageStatus(dataRoot: string): Promise<StorageStatus> {
  const checkedAt = isoNow()
  const [dataBytes, volume] = await Promise.all([measureDataBytes(dataRoot), readVolume(dataRoot)])
  return { dataBytes, ...volume, level: classifyStorage(volume.freeBytes, dataBytes), checkedAt }
}

export function classifyStorage(freeBytes: number | null, dataBytes: number): StorageStatus['level'] {
  if (freeBytes === null) return 'ok'
  // With 3 GB of data, less than 3 GB free is critical and less than 6 GB is low. The floors of 1
  // GB and 5 GB hold while there is little data.
  if (freeBytes < Math.max(GB, dataBytes)) return 'critical'
  if (freeBytes < Math.max(5 * GB, 2 * dataBytes)) return 'low'
  return 'ok'
}

/** The size of all database files, including backups beside them; unreadable entries are skipped. */
async function measureDataBytes(folder: string, levels = SUBFOLDER_LEVELS): Promise<number> {
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const sizes = entries.map(async entry => {
    const path = join(folder, entry.name)
    // The count falls by one for each folder entered, so files two folders below the root still
    // count and deeper ones add nothing.
    if (entry.isDirectory()) return levels > 0 ? measureDataBytes(path, levels - 1) : 0
    if (!/\.db(-wal|-shm)?$/i.test(entry.name)) return 0
    return stat(path).then(
      file => file.size,
      () => 0,
    )
  })
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

async function readVolume(folder: string): Promise<Pick<StorageStatus, 'freeBytes' | 'totalBytes'>> {
  try {
    return await readDiskSpace(folder)
  } catch (failure) {
    recordError('storage-status', failure)
    return { freeBytes: null, totalBytes: null }
  }
}
