import { findTrackState, trackOfDatabase, writeTrackState } from './track-state.ts'

/**
 * The way back from a chosen track whose database is damaged to the data used before, which also hold the last invoice
 * number. Undefined when the damaged database is itself the one used last.
 */
export function findWayBack(deviceDatabase: string, damagedFile: string): (() => void) | undefined {
  const state = findTrackState(deviceDatabase)
  if (!state?.nextTrack || state.nextTrack === state.lastTrack) return undefined
  if (trackOfDatabase(deviceDatabase, damagedFile) !== state.nextTrack) return undefined
  return () => writeTrackState(deviceDatabase, { ...state, nextTrack: undefined })
}
