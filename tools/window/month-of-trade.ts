import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { stateOfOpen, trackDatabaseFilePath, writeTrackState } from '#main/tracks/track-state.ts'
import { playMonth } from './corner-shop/play-month.ts'

/** Puts a corner shop with a month of trade into a data folder, before the application is started on it. */
export async function installMonthOfTrade(folder: string): Promise<void> {
  const deviceDatabase = join(folder, DATABASE_FILE_NAME)
  const file = trackDatabaseFilePath(deviceDatabase, 'retail')
  mkdirSync(dirname(file), { recursive: true })
  await playMonth(file)
  writeTrackState(deviceDatabase, stateOfOpen(deviceDatabase, 'retail'))
}
