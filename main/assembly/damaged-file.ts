import { DamagedDatabase, isDamage, isSoundShop, recordError, sqliteCodeOf } from '#main/runtime/index.ts'
import { TrackNotOpened } from '#main/tracks/index.ts'

/** SQLITE_ERROR and SQLITE_CONSTRAINT: its codes about tables and rows, and not about the disk, a lock or missing rights. */
const ABOUT_CONTENT: readonly unknown[] = [1, 19]

/** The database whose damage has failed a start; `open` is the one that the services work on by then. */
export async function damagedFile(failure: unknown, open?: string): Promise<string | undefined> {
  if (failure instanceof DamagedDatabase) return failure.file
  const file = failure instanceof TrackNotOpened ? failure.file : open
  if (!file || isDamage(failure)) return file
  // a page of another table breaks the rules of this one, and is read without complaint
  return ABOUT_CONTENT.includes(sqliteCodeOf(failure)) && !(await maybeSound(file)) ? file : undefined
}

async function maybeSound(file: string): Promise<boolean> {
  try {
    return await isSoundShop(file)
  } catch (failure) {
    recordError('recovery', failure) // such as a lock: that is no damage
    return true
  }
}
