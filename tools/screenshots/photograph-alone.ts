/*
 * Gives a set of views a shop of its own: it makes sure of the browser and the build, prepares a
 * temporary folder, starts the application on it and hands over the page. The folder is removed at
 * the end, even when a step fails.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { BusinessTrack } from '#contract/business-track.ts'
import { ensureBrowser } from '../browser.ts'
import { buildWhenStale } from '../build.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'

/** Runs one file of views by itself, in a new shop or in one that is installed first. */
export async function photographAlone(
  shop: BusinessTrack | ((folder: string) => Promise<void>),
  photographShop: (page: Page, folder: string) => Promise<void>,
  environmentIn: (folder: string) => Readonly<Record<string, string>> = () => ({}),
): Promise<void> {
  ensureBrowser()
  await buildWhenStale()
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-screenshots-'))
  try {
    if (typeof shop === 'function') await shop(folder)
    const track = typeof shop === 'function' ? undefined : shop
    // Declared inside the `try`, so the application is closed before `finally` deletes the folder
    // it works in.
    await using application = await startApplication({ folder, track, environment: environmentIn(folder) })
    await photographShop(application.page, folder)
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}
