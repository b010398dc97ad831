import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { stateOfOpen, trackDatabaseFilePath, writeTrackState } from '#main/tracks/track-state.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { copyToDisk, OWNER } from './bench-shop.ts'

/** Puts a copy of the big shop into a data folder, for the real application. */
export function installBigShop(bigShopFile: string, folder: string, environment?: Record<string, string>) {
  const deviceDatabase = join(folder, DATABASE_FILE_NAME)
  const file = trackDatabaseFilePath(deviceDatabase, 'retail')
  mkdirSync(dirname(file))
  copyToDisk(bigShopFile, file)
  writeTrackState(deviceDatabase, stateOfOpen(deviceDatabase, 'retail'))

  /** Each part has a start of its own: the first round after one reads the most, and the process is still small. */
  async function afterAStart<Result>(work: (application: RunningApplication) => Promise<Result>) {
    await using application = await startApplication({ folder, environment })
    await application.page.evaluate(`desktopApi.auth.login(${JSON.stringify(OWNER)})`)
    return await work(application)
  }
  return { file, afterAStart }
}
