import { globSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { attempt } from '#main/runtime/index.ts'
import { readBackedUpShop, type ShopState } from '../backed-up-shop.ts'
import { resolveBackupsDirectory } from '../backup-folder.ts'
import { readNumberNote } from './number-note.ts'

/** Numbers only rise, so older backups know nothing more. Several, because the newest may be damaged. */
const NEWEST_BACKUPS = 5

/** How far a shop had numbered its documents by each file that lies beside its database, which need not be there. */
export function numbersBeside(databaseFile: string): ShopState[] {
  const folder = dirname(databaseFile)
  const backups = resolveBackupsDirectory(databaseFile)
  const files = [
    ...globSync('backup-*.db', { cwd: backups })
      .sort()
      .slice(-NEWEST_BACKUPS)
      .map(name => join(backups, name)),
    ...globSync(`${basename(databaseFile, '.db')}-damaged-*.db`, { cwd: folder }).map(name =>
      join(folder, name),
    ),
  ]
  const note = readNumberNote(databaseFile)
  // of a damaged file, the counters can often still be read
  const read = files.flatMap(file => attempt('missing-sales', () => readBackedUpShop(file)) ?? [])
  return note ? [note, ...read] : read
}
