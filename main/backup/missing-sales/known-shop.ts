import { existsSync } from 'node:fs'
import { DamagedDatabase, holdsData, keptDamaged, recordError, waitAtMost } from '#main/runtime/index.ts'
import { backupFilesOf, madeAt, namesIn } from '../backup-folder.ts'
import { numberNoteOf } from './number-note.ts'

/** Whether the shop of a database was open on this device before, or has backups here. */
export const isKnownShop = (databaseFile: string): boolean =>
  existsSync(numberNoteOf(databaseFile)) ||
  keptDamaged(databaseFile).length > 0 ||
  backupFilesOf(databaseFile).length > 0

/** A new database in the place of a known one would look like a new shop, and number its invoices from 1. */
export function requireShopFile(databaseFile: string, isKnown = isKnownShop(databaseFile)): void {
  if (isKnown && !holdsData(databaseFile))
    throw new DamagedDatabase(databaseFile, new Error('The file is gone, or holds no tables'))
}

/** The start doesn't wait longer for a mirror on a network drive. */
const MIRROR_PATIENCE_MS = 2000

/** Whether backups lie in the mirror, which outlives the shop's own folder. */
export async function holdsBackups(findMirror: () => Promise<string>): Promise<boolean> {
  let names: readonly string[] = []
  const reading = findMirror().then(async folder => {
    names = await namesIn(folder)
  })
  await waitAtMost(
    MIRROR_PATIENCE_MS,
    reading.catch(failure => void recordError('missing-sales', failure)),
  )
  return names.some(name => madeAt(name) !== undefined)
}
