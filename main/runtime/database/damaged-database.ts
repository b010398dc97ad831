import { existsSync, globSync, linkSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { recordError } from '../diagnostics/index.ts'
import { copyReadable } from '../files/copy-readable.ts'
import { fileStamp } from '../files/file-stamp.ts'
import { renameWhenFree } from '../files/move-into-place.ts'
import { isoNow } from '../time/clock.ts'
import { extendedCodeOf, sqliteCodeOf } from './database-error.ts'

const SQLITE_CORRUPT = 11
const SQLITE_NOTADB = 26
/** SQLite's extended codes for a part of the file that the disk doesn't give, or gives wrongly. */
const UNREADABLE: readonly unknown[] = [
  266, // SQLITE_IOERR_READ
  522, // SQLITE_IOERR_SHORT_READ
  8202, // SQLITE_IOERR_DATA
  8458, // SQLITE_IOERR_CORRUPTFS
]

/**
 * SQLite itself says that the file is damaged, can't be read or is no database at all. A failed write, a full disk, a lock or
 * missing rights are no damage.
 */
export function isDamage(failure: unknown): boolean {
  const code = sqliteCodeOf(failure)
  return code === SQLITE_CORRUPT || code === SQLITE_NOTADB || UNREADABLE.includes(extendedCodeOf(failure))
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

/** Undefined where damage hides the answer. The open database has logged it. */
export function unlessDamaged<Answer>(read: () => Answer): Answer | undefined {
  try {
    return read()
  } catch (failure) {
    if (isDamage(failure)) return undefined
    throw failure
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

/** SQLite reads another table's page in the place of the right one without complaint; what it holds can't be true there. */
export class ForeignRows extends Error {
  override readonly name = 'ForeignRows'
}

/** The name under which a damaged database is kept, beside its old place. */
export const damagedNameOf = (file: string): string =>
  file.replace(/(\.db)?$/, `-damaged-${fileStamp(isoNow())}.db`)

/** The files that were kept under such a name, one for each time that this database was damaged. */
export const keptDamaged = (file: string): string[] =>
  globSync(`${basename(file, '.db')}-damaged-*.db`, { cwd: dirname(file) }).map(name =>
    join(dirname(file), name),
  )

/**
 * Gives a damaged database a second name, and its log with it, which can also be all that is left. The first name stays
 * until another file takes it, so that after a kill the shop is as it was.
 */
export async function keepDamaged(file: string, keptAs: string): Promise<void> {
  if (existsSync(file) && !existsSync(keptAs))
    try {
      linkSync(file, keptAs)
    } catch {
      await copyReadable(file, keptAs) // some disks have no second names
    }
  for (const ending of ['-wal', '-shm'])
    if (existsSync(`${file}${ending}`)) await renameWhenFree(`${file}${ending}`, `${keptAs}${ending}`)
}
