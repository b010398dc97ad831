import type { BusinessTrack } from '#contract/business-track.ts'
import { isKnownShop, openShopDatabase, requireShopFile } from '#main/backup/index.ts'
import { DamagedDatabase, type DatabaseOptions, type DatabaseRuntime } from '#main/runtime/index.ts'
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
    return openShopDatabase({ ...options, databaseFileOverride: filePath })
  } catch (failure) {
    if (failure instanceof DamagedDatabase) throw failure
    const reason = failure instanceof Error ? failure.message : String(failure)
    throw new Error(`The ${track} database ${filePath} could not be opened: ${reason}`, { cause: failure })
  }
}
