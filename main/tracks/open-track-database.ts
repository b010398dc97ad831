/*
 * Opens the database file of one track and sorts failures into two kinds. A DamagedDatabase passes
 * through unchanged, because start-up must stop on it. Any other failure becomes a TrackNotOpened,
 * after which start-up can go on with other data.
 */
import type { BusinessTrack } from '#contract/business-track.ts'
import { isKnownShop, openShopDatabase, requireShopFile } from '#main/backup/index.ts'
import { DamagedDatabase, type DatabaseOptions, type DatabaseRuntime } from '#main/runtime/index.ts'
import { type TrackState, trackDatabaseFilePath } from './track-state.ts'

/** The cause says why. */
export class TrackNotOpened extends Error {
  readonly file: string

  constructor(track: BusinessTrack, file: string, cause: unknown) {
    const reason = cause instanceof Error ? cause.message : String(cause)
    super(`The ${track} database ${file} could not be opened: ${reason}`, { cause })
    this.file = file
  }
}

/** Opens the track's database, and makes it when the shop enters the track for the first time. */
export function openTrackDatabase(
  deviceDatabase: string,
  track: BusinessTrack,
  { lastTrack }: TrackState,
  options: DatabaseOptions,
): DatabaseRuntime {
  const filePath = trackDatabaseFilePath(deviceDatabase, track)
  try {
    // For the track used last, or one known from what lies beside its file, an absent file means
    // lost data and not a first visit.
    requireShopFile(filePath, track === lastTrack || isKnownShop(filePath))
    return openShopDatabase({ ...options, databaseFileOverride: filePath })
  } catch (failure) {
    if (failure instanceof DamagedDatabase) throw failure
    throw new TrackNotOpened(track, filePath, failure)
  }
}
