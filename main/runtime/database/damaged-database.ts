import { existsSync, globSync, linkSync } from 'node:fs'
import { copyFile } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import { recordError } from '../diagnostics/index.ts'
import { fileStamp } from '../files/file-stamp.ts'
import { renameWhenFree } from '../files/move-into-place.ts'
import { isoNow } from '../time/clock.ts'
import { sqliteCodeOf } from './database-error.ts'

const SQLITE_CORRUPT = 11
const SQLITE_NOTADB = 26

/** SQLite itself says that the file is damaged, or no database at all. A full disk or a lock is no damage. */
export function isDamage(failure: unknown): boolean {
  const code = sqliteCodeOf(failure)
  return code === SQLITE_CORRUPT || code === SQLITE_NOTADB
}

/** For what a damaged database can do without: damage is logged, any other failure thrown. */
export function ignoreDamage(scope: string, work: () => unknown): void {
  try {
    work()
  } catch (failure) {
    if (!isDamage(failure)) throw failure
    recordError(scope, failure)
  }
}

/** Only a backup helps now. */
export class DamagedDatabase extends Error {
  override readonly name = 'DamagedDatabase'
  readonly file: string

  constructor(file: string, cause: unknown) {
    super(`The database ${file} is damaged`, { cause })
    this.file = file
  }
}

/** The name under which a damaged database is kept, beside its old place. */
export const damagedNameOf = (file: string): string =>
  file.replace(/(\.db)?$/, `-damaged-${fileStamp(isoNow())}.db`)

/** How often this database has been damaged before, by the files that were kept. */
export const countKeptDamaged = (file: string): number =>
  globSync(`${basename(file, '.db')}-damaged-*.db`, { cwd: dirname(file) }).length

/**
 * Gives a damaged database a second name, and its log with it, which can also be all that is left. The first name stays until another file takes it: a
 * start without any file there would begin a new shop.
 */
export async function keepDamaged(file: string, keptAs: string): Promise<void> {
  if (existsSync(file) && !existsSync(keptAs))
    try {
      linkSync(file, keptAs)
    } catch {
      await copyFile(file, keptAs) // some disks have no second names
    }
  for (const ending of ['-wal', '-shm'])
    if (existsSync(`${file}${ending}`)) await renameWhenFree(`${file}${ending}`, `${keptAs}${ending}`)
}
