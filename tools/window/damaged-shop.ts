import { cpSync, rmSync, truncateSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { trackDatabaseFilePath } from '#main/tracks/track-state.ts'
import { startApplication } from './application.ts'
import { sell } from './shop-sales.ts'
import { signIn, stockedShop } from './small-shop.ts'

export const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'cash', amount: 9 }] } as const

const databaseIn = (folder: string) => trackDatabaseFilePath(join(folder, DATABASE_FILE_NAME), 'retail')

/** A store that sold once before its backup and once after it, and whose database was then cut off. Returns its folder. */
export async function installDamagedShop(folder: string): Promise<string> {
  await using application = await startApplication({ folder, track: 'retail' })
  const page = await stockedShop(application)
  await sell(page, LABNEH)
  await page.evaluate('desktopApi.backup.create()')
  await sell(page, LABNEH)
  await application.stop()
  const database = databaseIn(folder)
  truncateSync(database, 100_000)
  return dirname(database)
}

/**
 * Fills `folder` with the files of a store that sold twice, as after a crash and without the database's log: its second sale
 * was only there. `origin` is another empty folder.
 */
export async function installShopWithoutLog(origin: string, folder: string): Promise<void> {
  {
    await using application = await startApplication({ folder: origin, track: 'retail' })
    const page = await stockedShop(application)
    await sell(page, LABNEH)
    await page.evaluate('desktopApi.backup.create()')
  }
  await using application = await startApplication({ folder: origin })
  await signIn(application.page)
  await sell(application.page, LABNEH)
  cpSync(origin, folder, { recursive: true, filter: path => !/-(wal|shm)$|[\\/]window$/.test(path) })
}

export const removeDatabase = (folder: string): void => rmSync(databaseIn(folder))
