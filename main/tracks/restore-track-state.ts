import { statSync } from 'node:fs'
import { type BusinessTrack, businessTrackSchema } from '#contract/business-track.ts'
import { isoNow } from '#main/runtime/index.ts'
import { findTrackState, trackDatabaseFilePath, writeTrackState } from './track-state.ts'

/**
 * Without a readable state, the track databases tell which of them was in use last: taken for a first split,
 * the next opening would write old rows over theirs. Gives back the track when there was something to restore.
 */
export function restoreTrackState(deviceDatabase: string): BusinessTrack | undefined {
  if (findTrackState(deviceDatabase)) return undefined
  const [last] = businessTrackSchema.options
    .map(track => ({ track, file: trackDatabaseFilePath(deviceDatabase, track) }))
    .map(each => ({ ...each, changedAt: Math.max(changedAt(each.file), changedAt(`${each.file}-wal`)) }))
    .filter(each => each.changedAt > 0)
    .sort((one, other) => other.changedAt - one.changedAt)
  if (!last) return undefined
  writeTrackState(deviceDatabase, { lastTrack: last.track, lastBook: last.file, splitAt: isoNow() })
  return last.track
}

const changedAt = (file: string): number => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0
