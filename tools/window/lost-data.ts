import { cpSync, renameSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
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

/** Deletes the store's whole folder, with its backups. Their copies among the documents stay. */
export const removeShop = (folder: string): void =>
  rmSync(dirname(storeDatabase(folder)), { recursive: true })

/** Gives that file another name, and returns what undoes it. */
export function renameDatabase(folder: string): () => void {
  const file = storeDatabase(folder)
  renameSync(file, `${file}.old`)
  return () => renameSync(`${file}.old`, file)
}
