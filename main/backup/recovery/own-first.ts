import type { FoundBackup } from '../find-backups.ts'
import { originOf } from '../missing-sales/known-numbers.ts'

/** Only of what was made on this device does its folder know the checksum. */
const isMadeHere = ({ record }: FoundBackup): boolean => !record.folder || record.checksumSha256 !== null

/**
 * The backups of a shop before those that synchronised documents bring from others. Another till that was set up from a backup
 * of this shop has the same origin, so what was made here comes first. A file is looked into only when its turn comes: the
 * mirror's may have to be fetched from a network.
 */
export function* ownFirst(databaseFile: string, backups: readonly FoundBackup[]): Iterable<FoundBackup> {
  const origin = originOf(databaseFile)
  // a damaged backup doesn't tell its origin, and may have a sound copy
  const mayBeOwn = ({ file }: FoundBackup) => !origin || (originOf(file) ?? origin) === origin
  const turns = [
    (backup: FoundBackup) => isMadeHere(backup) && mayBeOwn(backup),
    mayBeOwn,
    isMadeHere, // before another shop's backup took its place
    () => true,
  ]
  const left = new Set(backups)
  for (const isNext of turns)
    for (const backup of left)
      if (isNext(backup)) {
        left.delete(backup)
        yield backup
      }
}
