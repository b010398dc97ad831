import { cpSync, renameSync, rmSync } from 'node:fs'
import { startApplication } from './application.ts'
import { emptyLog, LABNEH, makeLastBackup, storeDatabase } from './damaged-shop.ts'
import { sell } from './shop-sales.ts'
import { stockedShop } from './small-shop.ts'

/**
 * Fills `folder` with the files of a store that sold twice, as after a crash and without the database's log: its second sale
 * was only there. `origin` is another empty folder.
 */
export async function installShopWithoutLog(origin: string, folder: string): Promise<void> {
  await using application = await startApplication({ folder: origin, track: 'retail' })
  const page = await stockedShop(application)
  await sell(page, LABNEH)
  await makeLastBackup(page)
  emptyLog(origin)
  await sell(page, LABNEH)
  cpSync(origin, folder, { recursive: true, filter: path => !/-(wal|shm)$|[\\/]window$/.test(path) })
}

/** Deletes the file of the store's database. */
export const removeDatabase = (folder: string): void => rmSync(storeDatabase(folder))

/** Gives that file another name, and returns what undoes it. */
export function renameDatabase(folder: string): () => void {
  const file = storeDatabase(folder)
  renameSync(file, `${file}.old`)
  return () => renameSync(`${file}.old`, file)
}
