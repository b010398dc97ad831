export { findWayBack } from './find-way-back.ts'
export { trackHandlers } from './handlers.ts'
export type { Notice } from './notices.ts'
export { openDeviceDatabase } from './open-device-database.ts'
export { openStartupTrack } from './open-startup-track.ts'
export { TrackNotOpened } from './open-track-database.ts'
export {
  otherTrackDatabases,
  stateOfOpen,
  trackDatabaseFilePath,
  trackOfDatabase,
  writeTrackState,
} from './track-state.ts'
