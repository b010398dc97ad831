import type { BusinessTrack } from '#contract/business-track.ts'
import { type DatabaseRuntime, recordError } from '#main/runtime/index.ts'
import { NOTICES, type Notice } from './notices.ts'
import { openTrackDatabase, SharedRowsError, type TrackDatabaseOptions } from './open-track-database.ts'
import { restoreTrackState } from './restore-track-state.ts'
import { readTrackState, writeTrackState } from './track-state.ts'

export interface OpenTrack {
  readonly track: BusinessTrack
  readonly runtime: DatabaseRuntime
}

/** Opens the track that was chosen, else the one used last; none while the shop has no track. */
export async function openStartupTrack(
  device: DatabaseRuntime,
  options: TrackDatabaseOptions,
  tellUser: (notice: Notice) => void,
): Promise<OpenTrack | undefined> {
  const restored = restoreTrackState(device.filePath)
  if (restored) tellUser(NOTICES.restored(restored))

  const { lastTrack, nextTrack } = readTrackState(device.filePath)
  const open = async (track: BusinessTrack): Promise<OpenTrack> => ({
    track,
    runtime: await openTrackDatabase(device, track, options),
  })
  const openLast = async () => (lastTrack ? open(lastTrack) : undefined)
  if (!nextTrack) return openLast()
  try {
    return await open(nextTrack)
  } catch (failure) {
    const mayWorkLater = failure instanceof SharedRowsError
    recordError(mayWorkLater ? 'database-track-shared' : 'database-track', failure)
    const last = await openLast()
    const state = readTrackState(device.filePath)
    writeTrackState(device.filePath, { ...state, nextTrack: mayWorkLater ? nextTrack : undefined })
    tellUser(mayWorkLater ? NOTICES.postponed(nextTrack) : NOTICES.dropped(nextTrack))
    return last
  }
}
