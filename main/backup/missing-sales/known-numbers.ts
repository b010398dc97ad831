import { keptDamaged } from '#main/runtime/index.ts'
import type { GivenNumbers } from '#main/settings/index.ts'
import { readBackedUpShop, type ShopState } from '../backed-up-shop.ts'
import { backupFilesOf } from '../backup-folder.ts'
import { readNumberNote } from './number-note.ts'

/** Numbers only rise, so older backups know nothing more. Several, because the newest may be damaged. */
const NEWEST_BACKUPS = 5

/** How far a shop had numbered its documents by each file that lies beside its database, which need not be there. */
export function numbersBeside(databaseFile: string): ShopState[] {
  const note = readNumberNote(databaseFile)
  const files = [...backupFilesOf(databaseFile).slice(-NEWEST_BACKUPS), ...keptDamaged(databaseFile)]
  return [...(note ? [note] : []), ...files.flatMap(countedIn)]
}

/** The same with the database itself, which must be closed. */
export const numbersAt = (databaseFile: string): ShopState[] => [
  ...countedIn(databaseFile),
  ...numbersBeside(databaseFile),
]

/** Of a damaged file, the counters can often still be read. */
function countedIn(file: string): ShopState[] {
  try {
    return [readBackedUpShop(file)]
  } catch {
    return [] // it knows nothing
  }
}

/** Of which shop a closed database is, or was; undefined where nothing tells any more. */
export const originOf = (databaseFile: string): string | undefined =>
  (countedIn(databaseFile)[0] ?? readNumberNote(databaseFile))?.origin

export const isAhead = (one: GivenNumbers, other: GivenNumbers): boolean =>
  one.lastInvoice.number > other.lastInvoice.number || one.lastPurchase > other.lastPurchase
