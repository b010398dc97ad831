import { cpSync } from 'node:fs'
import { join } from 'node:path'
import { startApplication } from './application.ts'
import { makeLastBackup } from './damaged-shop.ts'
import type { Page } from './page.ts'
import { chooseTrack, stockedShop } from './small-shop.ts'

/** Puts a backup where another till's café leaves its own, as synchronised documents do. The owner of the store is signed in. */
export async function leaveStrangeBackup(page: Page, folder: string): Promise<void> {
  await makeLastBackup(page)
  const documents = join(folder, 'ORBIPOS Backups (dev)')
  cpSync(join(documents, 'retail'), join(documents, 'cafe'), { recursive: true })
}

/** A store whose owner has just chosen the café too, beside such a backup. */
export async function installNewCafe(folder: string): Promise<void> {
  await using application = await startApplication({ folder, track: 'retail' })
  await leaveStrangeBackup(await stockedShop(application), folder)
  await chooseTrack(application, 'cafe')
}
