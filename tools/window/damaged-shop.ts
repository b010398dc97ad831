import { truncateSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { spoilTables } from '#main/testing/failing-disk/spoil-pages.ts'
import { trackDatabaseFilePath } from '#main/tracks/track-state.ts'
import { startApplication } from './application.ts'
import type { Page } from './page.ts'
import { sell } from './shop-sales.ts'
import { stockedShop } from './small-shop.ts'

export const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'cash', amount: 9 }] } as const

/** A store that sold once before its backup and once after it, and whose database was then cut off. Returns its folder. */
export async function installDamagedShop(folder: string): Promise<string> {
  await using application = await startApplication({ folder, track: 'retail' })
  const page = await stockedShop(application)
  await sell(page, LABNEH)
  await makeLastBackup(page)
  await sell(page, LABNEH)
  await application.stop()
  const database = storeDatabase(folder)
  truncateSync(database, 100_000)
  return dirname(database)
}

/** After this one, no automatic backup comes, which would hold what is to be lost. */
export const makeLastBackup = (page: Page): Promise<unknown> =>
  page.evaluate(`desktopApi.backup.getSettings()
    .then(settings => desktopApi.backup.updateSettings({ ...settings, autoBackupEnabled: false }))
    .then(() => desktopApi.backup.create())`)

/** Damages the first page of these tables under an open store. */
export function damageOpenStore(folder: string, ...tables: readonly string[]): void {
  emptyLog(folder)
  spoilTables(storeDatabase(folder), ...tables)
}

/** Moves all that an open store has written into its file. */
export function emptyLog(folder: string): void {
  // what somebody else has written makes the store read the file again
  using other = new DatabaseSync(storeDatabase(folder), { timeout: 5000 })
  other.exec(`UPDATE "AppMetadata" SET "schemaVersion" = 'changed'; PRAGMA wal_checkpoint(TRUNCATE)`)
}

export const storeDatabase = (folder: string) =>
  trackDatabaseFilePath(join(folder, DATABASE_FILE_NAME), 'retail')
