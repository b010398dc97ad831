import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { stateOfOpen, trackDatabaseFilePath, writeTrackState } from '#main/tracks/track-state.ts'

/** Has the application open a store in this data folder. Returns the path where its database is to be put. */
export function prepareStore(folder: string): string {
  const deviceDatabase = join(folder, DATABASE_FILE_NAME)
  const file = trackDatabaseFilePath(deviceDatabase, 'retail')
  mkdirSync(dirname(file))
  writeTrackState(deviceDatabase, stateOfOpen(deviceDatabase, 'retail'))
  return file
}
