export { trackHandlers } from './handlers.ts'
export type { Notice } from './notices.ts'
export { openStartupTrack } from './open-startup-track.ts'
export { stateOfOpen, trackDatabaseFilePath, writeTrackState } from './track-state.ts'
