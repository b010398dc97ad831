import { statfs } from 'node:fs/promises'

/** What a copy must leave on the disk, because a till without room can't sell. */
const ROOM_FOR_THE_TILL = 200 * 1024 ** 2

/** Fails as a full disk does, before the copy has filled it. */
export async function requireRoom(folder: string, bytes: number): Promise<void> {
  const { bavail, bsize } = await statfs(folder)
  if (bavail * bsize < bytes + ROOM_FOR_THE_TILL)
    throw Object.assign(new Error(`${folder} has no room for ${bytes} bytes`), { code: 'ENOSPC' })
}
