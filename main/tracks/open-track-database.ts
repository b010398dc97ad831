import type { BusinessTrack } from '#contract/business-track.ts'
import { goOnAboveNoted, isKnownShop, requireShopFile } from '#main/backup/index.ts'
import {
  DamagedDatabase,
  type DatabaseOptions,
  type DatabaseRuntime,
  openReadyDatabase,
} from '#main/runtime/index.ts'
import { type TrackState, trackDatabaseFilePath } from './track-state.ts'

/** Opens the track's database, and makes it when the shop enters the track for the first time. */
export function openTrackDatabase(
  deviceDatabase: string,
  track: BusinessTrack,
  { lastTrack }: TrackState,
  options: DatabaseOptions,
): DatabaseRuntime {
  const filePath = trackDatabaseFilePath(deviceDatabase, track)
  try {
    requireShopFile(filePath, track === lastTrack || isKnownShop(filePath))
    const runtime = openReadyDatabase({ ...options, databaseFileOverride: filePath })
    // before the other track takes the numbers over
    goOnAboveNoted(runtime)
    return runtime
  } catch (failure) {
    if (failure instanceof DamagedDatabase) throw failure
    const reason = failure instanceof Error ? failure.message : String(failure)
    throw new Error(`The ${track} database ${filePath} could not be opened: ${reason}`, { cause: failure })
  }
}
