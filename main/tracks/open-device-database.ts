import { rmSync } from 'node:fs'
import {
  DamagedDatabase,
  type DatabaseOptions,
  type DatabaseRuntime,
  damagedNameOf,
  keepDamaged,
  openReadyDatabase,
} from '#main/runtime/index.ts'
import { NOTICES, type TellUser } from './notices.ts'
import { restoreTrackState } from './restore-track-state.ts'
import { findTrackState } from './track-state.ts'

/**
 * Opens the device database. Once the shop works on the database of a track, it needs nothing that this one holds: a
 * damaged one is set aside, and the shop opens as ever.
 */
export async function openDeviceDatabase(
  options: DatabaseOptions,
  tellUser: TellUser,
): Promise<DatabaseRuntime> {
  try {
    return openReadyDatabase(options)
  } catch (failure) {
    if (!(failure instanceof DamagedDatabase)) throw failure
    const { file } = failure
    const { lastTrack } = findTrackState(file) ?? restoreTrackState(file, tellUser)
    if (!lastTrack) throw failure
    const keptAs = damagedNameOf(file)
    await keepDamaged(file, keptAs)
    rmSync(file, { force: true })
    tellUser(NOTICES.earlierDataDamaged(keptAs))
    return openReadyDatabase(options)
  }
}
