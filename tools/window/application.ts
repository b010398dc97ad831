import { join } from 'node:path'
import type { BusinessTrack } from '#contract/business-track.ts'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { UNSPLIT, writeTrackState } from '#main/tracks/track-state.ts'
import { ANY_PORT, lastStart, nextStart, portOf } from './browser-start.ts'
import { openPage, type Page } from './page.ts'
import { type Start, startServiceProcess } from './service-process.ts'
import { type Dialog, systemDialogs } from './system-dialogs.ts'

const ADDRESS = 'https://app.kolvenpos.localhost/'

interface ApplicationStart extends Start {
  /** For a first start: the business is chosen already, which spares the story a second browser and service. */
  readonly track?: BusinessTrack
}

export interface RunningApplication extends AsyncDisposable {
  readonly page: Page
  /** The business that was chosen before the start. */
  readonly startTrack?: BusinessTrack
  /** Of the service process; it stays the same through a relaunch. */
  readonly processId: number
  /** Waits for the application to relaunch, and returns its new page: its own, or the one that begins like this. */
  restarted(address?: string): Promise<Page>
  /** Waits for the next of the system's dialogs, such as the save dialog. It stays open until it is answered. */
  nextDialog(): Promise<Dialog>
  stop(): Promise<void>
}

/** Starts the application headless, on its own data folder. */
export async function startApplication({ track, ...start }: ApplicationStart): Promise<RunningApplication> {
  if (track) writeTrackState(join(start.folder, DATABASE_FILE_NAME), { ...UNSPLIT, nextTrack: track })
  const profile = join(start.folder, 'window')
  let browser = lastStart(profile)
  const dialogs = systemDialogs(start)
  const { environment } = dialogs
  const service = startServiceProcess({ ...start, environment }, `--remote-debugging-port=${ANY_PORT}`)

  async function nextPage(address = ADDRESS): Promise<Page> {
    browser = await nextStart(profile, browser)
    return await openPage(portOf(browser), address)
  }
  return {
    page: await service.whileRunning(nextPage()),
    startTrack: track,
    processId: service.processId,
    restarted: address => service.whileRunning(nextPage(address)),
    nextDialog: () => service.whileRunning(dialogs.next()),
    stop: service.stop,
    [Symbol.asyncDispose]: service.stop,
  }
}
