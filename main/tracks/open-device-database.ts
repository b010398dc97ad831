import { rmSync } from 'node:fs'
import { openShopDatabase, requireShopFile } from '#main/backup/index.ts'
import {
  DamagedDatabase,
  type DatabaseOptions,
  type DatabaseRuntime,
  damagedNameOf,
  holdsData,
  keepDamaged,
  openReadyDatabase,
  resolveDatabaseFilePath,
} from '#main/runtime/index.ts'
import { NOTICES, type TellUser } from './notices.ts'
import { restoreTrackState } from './restore-track-state.ts'
import { findTrackState } from './track-state.ts'

/**
 * Opens the device database. Once the shop works on the database of a track, it needs nothing that this one holds: a
 * damaged one is set aside, a missing one is made anew, and the shop opens as ever.
 */
export async function openDeviceDatabase(
  options: DatabaseOptions,
  tellUser: TellUser,
): Promise<DatabaseRuntime> {
  const file = resolveDatabaseFilePath(options)
  const hasTrack = () => Boolean((findTrackState(file) ?? restoreTrackState(file, tellUser)).lastTrack)
  // the database of a self-check, which has a name of its own, may be new each time
  if (!options.databaseFileOverride && !holdsData(file) && !hasTrack()) requireShopFile(file)
  try {
    return openShopDatabase(options)
  } catch (failure) {
    if (!(failure instanceof DamagedDatabase) || !hasTrack()) throw failure
    const keptAs = damagedNameOf(file)
    await keepDamaged(file, keptAs)
    rmSync(file, { force: true })
    tellUser(NOTICES.earlierDataDamaged(keptAs))
    return openReadyDatabase(options)
  }
}
