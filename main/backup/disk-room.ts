import { type DiskSpace, readDiskSpace } from '#main/runtime/index.ts'

/** What a copy must leave on the disk, because a till without room can't sell. */
const ROOM_FOR_THE_TILL = 200 * 1024 ** 2

export type ReadDisk = (folder: string) => Promise<DiskSpace>

/** Fails as a full disk does, before the copy has filled it. */
export async function requireRoom(
  folder: string,
  bytes: number,
  read: ReadDisk = readDiskSpace,
): Promise<void> {
  const { freeBytes } = await read(folder)
  if (freeBytes < bytes + ROOM_FOR_THE_TILL)
    throw Object.assign(new Error(`${folder} has no room for ${bytes} bytes`), { code: 'ENOSPC' })
}

/** How much must go until a tenth of the disk, and three times the database, is free. */
export async function missingRoom(
  folder: string,
  databaseBytes: number,
  read: ReadDisk = readDiskSpace,
): Promise<number> {
  const { freeBytes, totalBytes } = await read(folder)
  return Math.max(totalBytes / 10, 3 * databaseBytes) - freeBytes
}
